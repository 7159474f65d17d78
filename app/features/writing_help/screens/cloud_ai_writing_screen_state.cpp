/*
 * Drives the page on which a draft is sent to a model and the suggestion is adopted, restored or
 * given up. User actions other than giving up pass through run(), which lets one work at a time
 * and turns exceptions into a text for the page. What is shown is derived from the newest stored
 * task, so an action changes the database first and the page follows. Consent is tied to the
 * request and terms on display and lapses when these change. A timer asks the service every few
 * seconds about a task that it works on.
 */
#include "features/writing_help/screens/cloud_ai_writing_screen_state.h"

#include "core/navigation/route.h"
#include "core/runtime/app_lifecycle.h"
#include "features/account/providers/cloud_account_provider.h"

using namespace std::chrono_literals;

CloudAIWritingScreenState::CloudAIWritingScreenState(const QString& scope, const CloudDraft& draft)
    : CloudEntryPageState(scope, draft.journal.id),
      draft(draft),
      signIn(cloudSignIn()),
      tasks(draft.journal.id) {
  connect(&AppLifecycle::instance(), &AppLifecycle::left, this, &ScreenState::changed);
  connect(&AppLifecycle::instance(), &AppLifecycle::resumed, this, &ScreenState::changed);
  connect(&nextLook, &Timer::timeout, this, &CloudAIWritingScreenState::follow);
  nextLook.once(3s);
  query();
}

// --- Whether anything may be done

bool CloudAIWritingScreenState::paused() const { return !AppLifecycle::instance().foreground(); }

// Asked before an action begins and, through whileAuthorised(), once more just before text leaves
// or the draft is written, since the page may have closed or lost the foreground during a wait.
bool CloudAIWritingScreenState::authorised() {
  const bool shown = !route() || !route()->closing();
  return shown && !paused() && offered() && !erased() && !locked() && signIn && signIn->isCurrent();
}

// The callback can outlive the page. The guarded pointer is null by then, and the answer is no.
CloudAIStore::IsCurrent CloudAIWritingScreenState::whileAuthorised() {
  return [self = QPointer(this)] { return self && self->authorised(); };
}

// --- What is shown

std::optional<CloudAITask> CloudAIWritingScreenState::current() {
  const auto all = watch(tasks).valueOr({});
  return all.empty() ? std::nullopt : std::optional(all.front());
}

QString CloudAIWritingScreenState::failureText() {
  if (failure) return failure();
  return watch(tasks).failed() ? tr("无法读取本机润色记录，原稿未改动。") : QString();
}

QVariantMap CloudAIWritingScreenState::task() {
  const auto last = current();
  if (!last) return {};
  return {{"phase", last->phase},
          {"label", last->label()},
          {"original", last->original.value_or("")},
          {"candidate", last->candidate.value_or("")}};
}

bool CloudAIWritingScreenState::underWay() {
  const auto last = current();
  return last && last->is({"queued", "running"});
}
// A finished suggestion counts too, although active() is false for it. So with "succeeded" the
// user has to adopt it or give it up before canAsk() allows the next request, while "adopted"
// leaves the way free at once.
bool CloudAIWritingScreenState::canGiveUp() {
  const auto last = current();
  return last && (last->active() || last->phase == "succeeded");
}
bool CloudAIWritingScreenState::canAsk() { return !canGiveUp(); }

QVariantList CloudAIWritingScreenState::earlier() {
  QVariantList texts;
  const auto all = watch(tasks).valueOr({});
  // Starts at 1 because the newest task is the one that task() shows.
  for (size_t i = 1; i < all.size(); ++i)
    if (all[i].original && all[i].is({"adopted", "restored"}))
      texts +=
          QVariantMap{{"provider", cloudAIProvider(all[i].model.provider)}, {"original", *all[i].original}};
  return texts;
}

QVariantList CloudAIWritingScreenState::models() const {
  QVariantList options;
  for (const auto& one : offers) options += QVariantMap{{"value", one.id}, {"label", one.label()}};
  return options;
}

void CloudAIWritingScreenState::setModel(const QString& id) {
  chosen = id;  // its terms are others
  emit changed();
}
void CloudAIWritingScreenState::setStyle(const QString& name) {
  chosenStyle = name;
  // The style is not part of matter(), so the tick for sending has to be taken back by hand. The
  // one for the rights stays, as the text is the same.
  given.toSend = false;
  emit changed();
}

// --- What the user agrees to

std::optional<CloudAIModel> CloudAIWritingScreenState::askedAbout() {
  // A pending request may have to be sent again as it was, so its own stored model counts here and
  // not the one chosen in the list.
  if (const auto last = current(); last && last->phase == "pending") return last->model;
  const auto offer = std::ranges::find(offers, chosen, &CloudAIModel::id);
  return canAsk() && offer != offers.end() ? std::optional(*offer) : std::nullopt;
}

QVariantMap CloudAIWritingScreenState::terms() {
  const auto model = askedAbout();
  if (!model) return {};
  return {{"model", model->label()},
          {"region", AppText::translate("处理地区：{0}", {model->processingRegion})},
          {"notice", model->privacyNotice}};
}

// A tick holds for the request and the terms that the user saw with it.
QString CloudAIWritingScreenState::matter() {
  const auto model = askedAbout();
  if (!model) return {};
  const auto last = current();
  // The phase belongs to the key: a tick given for task "t1" while pending is kept under
  // "t1pending" and the model. Once the task is queued the key begins with "t1queued", and the
  // tick no longer counts.
  return (last ? last->id + last->phase : QString()) + writeJson(model->toMap());
}
CloudAIStore::Consent CloudAIWritingScreenState::consent() {
  // With no model to agree to, matter() is empty. The first test keeps an empty key from matching
  // it and passing for consent.
  return !givenFor.isEmpty() && givenFor == matter() ? given : CloudAIStore::Consent();
}
void CloudAIWritingScreenState::agree(CloudAIStore::Consent next) {
  given = next;
  givenFor = matter();
  emit changed();
}
// The other tick is read through consent() and not from `given`, so one that was given for earlier
// terms is not carried over to these.
void CloudAIWritingScreenState::setMayBeSent(bool on) { agree({on, consent().ofRights}); }
void CloudAIWritingScreenState::setHasRights(bool on) { agree({consent().toSend, on}); }

// --- Actions, one at a time

static std::function<QString()> textOf(const std::exception& failure, const char* otherwise) {
  // Only a CloudFailure has words for the user. Of others the type goes to the log and the page
  // shows the general text. Both are kept as functions, so the text is made when it is shown.
  if (const auto* told = dynamic_cast<const CloudFailure*>(&failure))
    return [failure = *told] { return failure.message(); };
  qWarning("the writing help failed: %s", typeid(failure).name());
  return [otherwise] { return AppText::translate(otherwise); };
}

Job<> CloudAIWritingScreenState::run(std::function<Job<>(Service)> action) {
  // A second action during the first is dropped without a message.
  if (working() || !authorised()) co_return;
  failure = nullptr;
  try {
    const auto work = startWork();
    const auto service = std::make_shared<CloudAIService>(store(), signIn);  // lives until it has done all
    co_await action(service);
  } catch (const std::exception& other) {
    // When the page may no longer act, the failure is dropped, and refused() is not emitted
    // either.
    if (authorised()) failure = textOf(other, QT_TR_NOOP("操作未完成，原稿已保留。"));
  }
  tasks.invalidate();  // some may have expired
  emit changed();
  if (failure) emit refused();
}

Job<> CloudAIWritingScreenState::query() {
  return run([this](Service service) { return load(service); });
}
Job<> CloudAIWritingScreenState::refresh() {
  const auto last = current();
  if (!last) return query();
  return run([id = last->id](Service service) { return service->refresh(id); });
}

// What was given up elsewhere must not be in the way here.
Job<> CloudAIWritingScreenState::load(Service service) {
  offers = co_await aiModels(*service->cloud);
  // Keeps the user's choice as long as it is still offered, otherwise takes the first offer, or
  // none when the list is empty.
  if (std::ranges::find(offers, chosen, &CloudAIModel::id) == offers.end())
    chosen = offers.empty() ? QString() : offers.front().id;
  agree({});
  try {
    co_await service->endCancelled();
  } catch (const CloudFailure&) {
    // The user can go on with it, and so does each sync.
  }
}

Job<> CloudAIWritingScreenState::generate() {
  return run([this](Service service) { return ask(service); });
}
Job<> CloudAIWritingScreenState::ask(Service service) {
  // Both are read before prepareAI(), because the new pending task changes matter() and with it
  // the consent ends.
  const auto model = askedAbout();
  const auto agreed = consent();
  if (!canAsk() || !model || !agreed.toSend || !agreed.ofRights) co_return;
  const auto task = service->tasks().prepareAI(draft, *model, chosenStyle, agreed);
  // The ticks are used up before the sending. If that fails, the task stays pending and
  // sendAgain() needs both anew.
  agree({});
  co_await service->submit(task.id, whileAuthorised());
}

Job<> CloudAIWritingScreenState::sendAgain() {
  return run([this](Service service) { return askAgain(service); });
}
Job<> CloudAIWritingScreenState::askAgain(Service service) {
  const auto last = current();
  const auto agreed = consent();
  if (!last || last->phase != "pending" || !agreed.toSend || !agreed.ofRights) co_return;
  agree({});
  // The same task goes out again with its stored body and key, not a new one with the present text
  // of the draft.
  co_await service->submit(last->id, whileAuthorised());
}

// Looks after what the service works on, without a word to the user unless that fails.
Job<> CloudAIWritingScreenState::follow() {
  if (underWay() && !working() && !givingUp && authorised()) {
    try {
      const auto service = std::make_shared<CloudAIService>(store(), signIn);
      co_await service->refresh(current()->id);
      failure = nullptr;
    } catch (const std::exception& other) {
      failure = textOf(other, QT_TR_NOOP("操作未完成，原稿已保留。"));
    }
    emit changed();
  }
  // Set only after the look has ended, and also when there was nothing to look at. So two looks
  // never overlap and the chain does not break.
  nextLook.once(3s);
}

// --- The draft

Job<> CloudAIWritingScreenState::adopt() {
  return run([this](Service service) { return takeOver(service); });
}
Job<> CloudAIWritingScreenState::takeOver(Service service) {
  const auto last = current();
  if (!last) co_return;
  // Asks once more before the text goes into the draft. If the task has expired or failed
  // meanwhile, its phase is no longer "succeeded" and adoptAI() refuses.
  co_await service->refresh(last->id);
  finish(service->tasks().adoptAI(last->id, draft, whileAuthorised()));
}

Job<> CloudAIWritingScreenState::restore() {
  return run([this](Service service) { return takeBack(service); });
}
Job<> CloudAIWritingScreenState::takeBack(Service service) {
  // Needs no answer from the service, as the text before is stored with the task.
  if (const auto last = current())
    finish(service->tasks().restoreAIOriginal(last->id, draft, whileAuthorised()));
  co_return;
}

// Without any wait: who has the draft open must not write the text before over this one.
void CloudAIWritingScreenState::finish(const CloudDraft& changed) {
  emit draftChanged(changed);
  close();
}

// --- Giving up, also while something else is under way

Job<> CloudAIWritingScreenState::giveUp() {
  const auto last = current();
  // Does not go through run(), which would drop it while another action works. `givingUp` keeps
  // out a second one instead.
  if (givingUp || !last || !authorised()) co_return;
  givingUp = true;
  failure = nullptr;
  emit changed();
  try {
    const auto service = std::make_shared<CloudAIService>(store(), signIn);
    // The text is removed here before the service is asked. After a failure the task stays in
    // "cancelling", and a later endCancelled() tries again.
    co_await service->cancel(last->id);
  } catch (const std::exception& other) {
    if (authorised()) failure = textOf(other, QT_TR_NOOP("取消尚待确认，原文不会重新发送。"));
  }
  givingUp = false;
  emit changed();
  if (failure)
    emit refused();
  else
    query();  // the next request may be on other terms
}
