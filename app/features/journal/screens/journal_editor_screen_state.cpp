/*
 * Holds the writing page of one entry and keeps its stored draft up to date. A change goes through
 * note(), which marks it unkept and starts two timers; write() then stores it and remembers the
 * snapshot in `known`, by which a draft written in another window is recognised. Longer tasks such
 * as import, photo editing, saving and leaving run between begin() and finish(), which hold `busy`
 * so that they exclude each other. After end() the draft is left alone: notes and writes do
 * nothing.
 */
#include "features/journal/screens/journal_editor_screen_state.h"

#include "core/navigation/navigator.h"
#include "core/runtime/app_lifecycle.h"
#include "core/runtime/composed_word.h"
#include "core/runtime/failure.h"
#include "features/journal/providers/journal_provider.h"
#include "features/journal/screens/journal_media_screen_state.h"
#include "features/journal/screens/journal_photo_editor_screen_state.h"
#include "features/journal/services/choose_journal_media.h"
#include "features/journal/services/daily_memory_stamp.h"
#include "features/journal/widgets/journal_attachment.h"
#include "ui/dialogs/date_picker_state.h"
#include "ui/dialogs/message_dialog_state.h"

using namespace std::chrono_literals;

static JournalEntry draftFor(const std::optional<JournalEntry>& entry,
                             const JournalEntry::Changes& beginning) {
  const auto repository = read(journalRepositoryProvider);
  if (entry) return repository->openDraft(*entry);
  const auto empty = repository->createDraft(), draft = empty.edit(beginning);
  // An untouched new draft is not stored; it first reaches the store when something is changed or
  // a task writes it.
  if (draft.snapshotText() != empty.snapshotText()) repository->saveDraft(draft);
  return draft;
}

Job<QVariant> openJournalEditor(const std::optional<JournalEntry>& entry,
                                const JournalEntry::Changes& beginning) {
  auto& navigator = Navigator::instance();
  try {
    // Not a coroutine: the draft is prepared and the page pushed within this call, so their
    // exceptions land in the catch below.
    return navigator.push(std::make_unique<JournalEditorScreenState>(draftFor(entry, beginning)));
  } catch (const std::exception& failure) {
    const QString message = AppText::translate("暂时无法打开草稿，请重试");
    navigator.snackBars()->show(messageOf(failure, message));
  }
  // Callers await the job, so after a failure they get one that is already complete, with an
  // invalid QVariant.
  Completer<QVariant> nothing;
  nothing.complete({});
  return nothing.job();
}

JournalEditorScreenState::JournalEditorScreenState(const JournalEntry& draft)
    : repository(read(journalRepositoryProvider)), edited(draft), known(draft.snapshotText()) {
  connect(&pause, &Timer::timeout, this, &JournalEditorScreenState::writeDraft);
  connect(&longest, &Timer::timeout, this, &JournalEditorScreenState::writeDraft);
  connect(&AppLifecycle::instance(), &AppLifecycle::left, this, &JournalEditorScreenState::keep);
  connect(&AppLifecycle::instance(), &AppLifecycle::resumed, this, [this] {
    followOtherWindow();  // before anything is typed here
    back.once(500ms);
  });
  connect(&back, &Timer::timeout, this, &JournalEditorScreenState::followOtherWindow);
  connect(this, &ScreenState::changed, this, &JournalEditorScreenState::showParts);
  showParts();
}

// The program itself may close the page at any time.
JournalEditorScreenState::~JournalEditorScreenState() {
  stop.request_stop();
  // An exception that left a destructor would end the program.
  try {
    if (unkept) repository->saveDraft(edited.entry(), known);
  } catch (const std::exception& failure) {
    qWarning("the last words of a draft are lost: %s", typeid(failure).name());
  }
}

// --- What is shown

QVariantList JournalEditorScreenState::kinds() {
  QVariantList options;
  for (const auto kind : {JournalKind::baby, JournalKind::pregnancy, JournalKind::mother})
    options += QVariantMap{{"value", int(kind)}, {"label", label(kind)}};
  return options;
}

QString JournalEditorScreenState::status() const {
  switch (state) {
    case Opened:
      return tr("本机草稿");
    case Changed:
      return tr("草稿保存中");
    case Kept:
      return tr("草稿已保存在本机");
    case Failed:
      break;
  }
  return tr("请检查保存状态");
}

bool JournalEditorScreenState::isBlank() const {
  return edited.attachments().isEmpty() && edited.texts().first().trimmed().isEmpty();
}

void JournalEditorScreenState::showParts() {
  std::vector<ListRows::Row> next;
  // Text i comes before attachment i, so three texts and two attachments make five rows: text,
  // attachment, text, attachment, text.
  for (int i = 0; i < edited.texts().size(); ++i) {
    next.push_back({edited.keyOf(i), [this, i] { return textRow(i); }});
    if (i < edited.attachments().size())
      next.push_back({edited.keyOfAttachment(i), [this, i] { return attachmentRow(i); }});
  }
  rows.show(std::move(next));
}

QVariantMap JournalEditorScreenState::textRow(int text) const {
  const auto last = edited.texts().size() - 1;
  const QString hint = last == 0   ? tr("今天想记下什么…（支持标题、加粗、高亮、清单与图文混排）")
                       : text == 0 ? tr("在此补充上文（可选）…")
                                   : tr("继续写下这段故事…");
  return {{"isText", true},
          {"index", text},
          {"text", edited.texts()[text]},
          {"hint", hint},
          {"lines", last == 0      ? 8
                    : text == last ? 4
                                   : 1}};
}

QVariantMap JournalEditorScreenState::attachmentRow(int attachment) const {
  return {{"isText", false},
          {"index", attachment},
          {"media", QVariant::fromValue(JournalAttachment(edited.attachments()[attachment]))},
          {"caption", edited.caption(attachment)},
          {"canEditPhoto", edited.attachments()[attachment].canEditLocally()},
          {"canMoveUp", edited.canMove(attachment, true)},
          {"canMoveDown", edited.canMove(attachment, false)}};
}

// --- What the writer does

void JournalEditorScreenState::note(bool isChanged) {
  if (!isChanged || ended) return;
  unkept = true;
  justRemoved = false;
  state = Changed;
  error.clear();
  pause.once(400ms);
  // Not started again while it runs: someone who types every 100 ms never leaves a 400 ms pause,
  // yet the draft is written after 5 s.
  if (!longest.running()) longest.once(5s);
  emit changed();
}

void JournalEditorScreenState::setText(int text, const QString& value) { note(edited.setText(text, value)); }
void JournalEditorScreenState::setCaption(int attachment, const QString& value) {
  note(edited.setCaption(attachment, value));
}
void JournalEditorScreenState::setMilestone(const QString& name) { note(edited.setMilestone(name)); }
void JournalEditorScreenState::setKind(int kind) { note(edited.set({.kind = JournalKind(kind)})); }

void JournalEditorScreenState::writeOn() {
  emit writeAt(int(edited.texts().size()) - 1, int(edited.texts().last().size()));
}

QString JournalEditorScreenState::stamp() const { return composeDailyMemoryStamp(edited.entry().eventDate); }

Job<> JournalEditorScreenState::chooseDate() {
  const auto chosen = co_await showTandriDatePicker({.firstDate = QDate(1900, 1, 1),
                                                     .initialDate = edited.entry().eventDate,
                                                     .lastDate = Instant::now().date()});
  if (chosen) note(edited.set({.eventDate = chosen}));
}

Job<> JournalEditorScreenState::look(int attachment) {
  co_await Navigator::instance().push(
      std::make_unique<JournalMediaScreenState>(edited.attachments(), attachment));
}

// The photo is replaced in the stored draft, which nobody else may write to meanwhile.
Job<> JournalEditorScreenState::editPhoto(int attachment) {
  if (!begin()) co_return;
  try {
    write();
    co_await Navigator::instance().push(
        std::make_unique<JournalPhotoEditorScreenState>(edited.entry(), edited.attachments()[attachment]));
    // The draft is read back, as the photo may have been replaced in it; when it is gone, there is
    // nothing left to edit and the page closes.
    if (const auto draft = stored()) {
      take(*draft);
      state = Kept;
    } else {
      end();
    }
  } catch (const std::exception& failure) {
    show(failure);
  }
  finish();
}

void JournalEditorScreenState::move(int attachment, bool up, int text, int cursor) {
  const auto writer = edited.move(attachment, up, {text, cursor});
  note(true);
  emit carried(writer.text, int(writer.place));
}

void JournalEditorScreenState::remove(int attachment, int text, int cursor) {
  const JournalCursor writer{text, cursor};
  const auto removed = edited.remove(attachment, writer);
  note(true);
  // After note(), which clears this flag.
  justRemoved = true;
  emit writeAt(removed.writer.text, int(removed.writer.place));

  snackBars()->clear();
  offer = removed.media.kind == JournalMediaKind::video ? tr("已移除视频") : tr("已移除照片");
  connect(route(), &Route::closed, this, &JournalEditorScreenState::endOffer, Qt::UniqueConnection);
  // Holds copies of this removal's values; the next removal replaces it, so only the last
  // attachment can be put back.
  putBack = [=, this] {
    // Read before note() clears the flag. The cursor returns to its old place only if nothing
    // changed since and it stood beside the attachment; otherwise it goes to the start of the text
    // that putBack names.
    const bool asBefore = justRemoved && writer.isBeside(attachment);
    const int next = edited.putBack(removed);
    note(true);
    emit writeAt(asBefore ? text : next, asBefore ? cursor : 0);
  };
  // If the message outlives the page, the QPointer is null and the tap does nothing.
  snackBars()->showWithPill(offer, tr("撤销"), [self = QPointer(this)] {
    if (self) self->putBack();
  });
}

bool JournalEditorScreenState::takeBack() {
  if (!justRemoved) return false;
  endOffer();
  putBack();
  return true;
}

// With the page, and with all that changes the entry meanwhile.
void JournalEditorScreenState::endOffer() {
  // Compares the text so that a later message from elsewhere is not hidden.
  if (snackBars()->text() == offer) snackBars()->hide();
}

// --- Photos and videos

Job<> JournalEditorScreenState::pick(bool video, int text, int cursor) {
  if (!begin()) co_return;
  const auto kind = video ? JournalMediaKind::video : JournalMediaKind::photo;
  try {
    write();
    const bool agreed =
        video || co_await confirm([] {
          return Question{
              tr("添加照片"),
              tr("照片会另存为移除元数据的静态副本，保留像素尺寸。Live Photo 仅保留静态画面，原相册不变。"),
              tr("选择照片")};
        });
    // Stays empty after a refusal; importFiles still runs then, to give the cursor back.
    QStringList chosen;
    if (agreed) chosen = co_await chooseJournalMedia(kind);
    co_await importFiles(chosen, kind, text, cursor);
  } catch (const std::exception& failure) {
    show(failure);
  }
  files = 0;
  finish();
}

Job<> JournalEditorScreenState::importFiles(QStringList paths, JournalMediaKind kind, int text, int cursor) {
  const bool video = kind == JournalMediaKind::video;
  QStringList problems;

  // A stop request cannot be withdrawn, so each import needs a new source.
  stop = {};
  files = paths.size();
  for (qsizetype done = 0; done < files && !stop.stop_requested(); ++done) {
    const auto show = [this, done](double part) {
      // Half way through the second of four files this is (1 + 0.5) / 4 = 0.375.
      imported = (double(done) + part) / double(files);
      emit changed();
    };
    // Asked before each file, since those inserted earlier in this loop count too.
    if (video ? videos() >= JournalEntry::mostVideos : photos() >= JournalEntry::mostPhotos) {
      problems += tr("最多 9 张照片和 1 段视频，其余文件未导入");
      break;
    }
    show(0);
    auto& store = repository->media();
    std::optional<JournalMedia> media;
    try {
      media = co_await (video ? store.importVideo(paths[done], stop.get_token(), Progress(this, show))
                              : store.importPhoto(paths[done], stop.get_token(), Progress(this, show)));
    } catch (const std::exception& failure) {
      // An exception after a stop request is taken as the result of stopping and not reported.
      if (!stop.stop_requested()) problems += messageOf(failure, tr("一个附件未能导入，请重新选择"));
    }
    if (!media) continue;
    // The first file goes in at the cursor; insert returns the text to go on from, and the next
    // file goes in at its start, 0, so the files keep their order.
    text = edited.insert({*media}, text, std::exchange(cursor, 0));  // at once: the program may end meanwhile
    note(true);
    write();
  }
  emit writeAt(text, cursor);  // also of who chose none: the next words would go to the button
  problems.removeDuplicates();
  error = problems.join('\n');
}

QString JournalEditorScreenState::importing() const {
  if (files == 0) return {};
  // With imported at 0.375 of four files, 1.5 is cut to 1 and gives 2/4; at 1.0 the sum would be
  // 5, so it is capped at 4.
  const auto current = std::min(files, qsizetype(imported * double(files)) + 1);
  return AppText::translate("正在添加 {0}/{1}", {current, files});
}

// --- The stored draft

std::shared_ptr<const JournalEntry> JournalEditorScreenState::stored() const {
  const auto drafts = repository->drafts().entries;
  const auto own = [&](const auto& draft) { return draft->id == edited.entry().id; };
  const auto found = std::ranges::find_if(drafts, own);
  return found == drafts.end() ? nullptr : *found;
}

void JournalEditorScreenState::take(const JournalEntry& stored) {
  // `known` must move along with the text, or the next look would take this same draft for another
  // window's.
  edited.follow(stored);
  known = stored.snapshotText();
  justRemoved = false;
}

// Who comes back from another window of the program goes on with what was written there, unless something was
// typed here already.
void JournalEditorScreenState::followOtherWindow() {
  // `unkept` alone is not enough: a word still being composed may not have reached `edited`.
  if (busy || ended || unkept || isWordComposed()) return;
  try {
    const auto draft = stored();
    if (!draft || draft->snapshotText() == known) return;
    take(*draft);
    emit changed();
    writeOn();
  } catch (const std::exception& failure) {
    show(failure);
  }
}

void JournalEditorScreenState::write() {
  if (ended) return;
  pause.stop();
  longest.stop();
  // If this throws, `unkept` stays set and `known` stays as it was, so the next change, keep() or
  // the destructor tries again. True means that the other window's content was stored separately.
  if (repository->saveDraft(edited.entry(), known))
    snackBars()->show(tr("另一个窗口写下的内容已另存为一份草稿"));
  known = edited.entry().snapshotText();
  unkept = false;
  state = Kept;
  emit changed();
}

void JournalEditorScreenState::writeDraft() {
  if (!unkept) return;
  try {
    write();
  } catch (const std::exception& failure) {
    show(failure);
  }
}

void JournalEditorScreenState::keep() {
  if (busy) return;  // whatever is at work has written it first
  // The order matters: committing first brings the composed word in, so that writeDraft finds it
  // unkept.
  commitComposedWord();
  writeDraft();
}

void JournalEditorScreenState::show(const std::exception& failure) {
  error = messageOf(failure, tr("暂时未能完成，请检查存储空间后重试"));
  state = Failed;
  emit changed();
}

// --- The ways out

bool JournalEditorScreenState::begin() {
  // True obliges the caller to call finish() at the end, also after an exception; otherwise the
  // page would stay busy.
  if (busy || ended) return false;
  endOffer();
  takeInComposedWord();
  busy = true;
  error.clear();
  emit changed();
  return true;
}

void JournalEditorScreenState::finish() {
  busy = ended;  // a page on its way out takes nothing more
  saving = false;
  emit changed();
}

void JournalEditorScreenState::end() {
  // Set before close(), so a change that arrives during closing is not noted and the destructor
  // has nothing to store.
  ended = true;
  unkept = false;
  close();
}

bool JournalEditorScreenState::isKnownMilestone() const {
  // Names are compared without outer spaces, and the entry's own id is left out, so saving an
  // entry again does not ask about its own milestone.
  const QString name = milestone().trimmed();
  if (name.isEmpty()) return false;
  const auto entries = repository->entries().entries;
  return std::ranges::any_of(entries, [&](const auto& other) {
    return other->id != edited.entry().id && other->milestone.value_or(QString()).trimmed() == name;
  });
}

Job<> JournalEditorScreenState::save() {
  if (!begin()) co_return;
  try {
    // Stored before validate(), so an entry that is refused still has its latest words in the
    // draft.
    write();
    edited.entry().validate();
    const bool agreed = !isKnownMilestone() || co_await confirm([] {
      return Question{.title = tr("已经记下过这个里程碑"),
                      .text = tr("仍然保存为另一个瞬间吗？不会覆盖原记录。"),
                      .agree = tr("保存新瞬间"),
                      .refuse = tr("再看看")};
    });
    if (agreed) {
      saving = true;
      write();  // another window may have done so during the question
      co_await repository->save(edited.entry());
      snackBars()->show(tr("已保存在本机"));
      // Only after save() went through: an exception skips it, and the page stays open with the
      // error.
      end();
    }
  } catch (const std::exception& failure) {
    show(failure);
  }
  finish();
}

Job<> JournalEditorScreenState::leave() {
  // `busy` is not held during the question, so begin() tests again once the answer is there.
  if (busy || ended) co_return;
  const QVariant keeps = co_await Navigator::instance().showDialog(std::make_unique<MessageDialogState>([] {
    return Message{
        tr("保留这份草稿？"),
        tr("已保存的原记录不会被草稿修改。"),
        {{tr("继续写"), {}}, {tr("丢弃草稿"), false}, {tr("保留并离开"), true, ButtonVariant::Primary}}};
  }));
  // Three answers: an invalid value stays here, false discards, true keeps.
  if (!keeps.isValid() || !begin()) co_return;
  try {
    if (keeps.toBool())
      write();
    else
      repository->discardDraft(edited.entry().id);
    end();
  } catch (const std::exception& failure) {
    show(failure);
  }
  finish();
}
