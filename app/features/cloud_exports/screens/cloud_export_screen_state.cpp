/*
 * Runs the page on which the user asks for an export, watches it being packed, and downloads and
 * shares its files. What the user starts at the service goes through run(), which lets one action
 * work at a time and turns a failure into text; follow() looks after packing on a timer besides.
 * showRows() rebuilds the cards from the stored tasks whenever the page changes. The download is a
 * member that outlives a broken attempt, so a later fetch() of the same file can go on with it.
 */
#include "features/cloud_exports/screens/cloud_export_screen_state.h"

#include "core/runtime/app_lifecycle.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_exports/widgets/cloud_export_texts.h"
#include "ui/dialogs/app_file_export.h"
#include "ui/dialogs/message_dialog_state.h"

using namespace std::chrono_literals;

Job<QVariant> CloudExportScreenState::open(const QString& scope, const QString& babyId) {
  return Navigator::instance().push(std::make_unique<CloudExportScreenState>(scope, babyId),
                                    {.name = "/cloud/exports"});
}

CloudExportScreenState::CloudExportScreenState(const QString& scope, const QString& babyId)
    : CloudPageState(scope), chosenBaby(babyId) {
  const QDate today = Instant::now().date();
  // Both ends count, so going back 29 days gives a range of 30.
  range = {today.addDays(-29), today};

  connect(this, &ScreenState::changed, this, &CloudExportScreenState::showRows);
  // The connection above answers only later changes, so the first rows are made by hand.
  showRows();
  connect(&nextLook, &Timer::timeout, this, &CloudExportScreenState::follow);
  nextLook.once(10s);

  connect(&AppLifecycle::instance(), &AppLifecycle::left, this, [this] {
    // begin() creates the download before it sets fetching, so the pointer is there. sharing is
    // set only after the transfer is over, when there is nothing left to pause.
    if (fetching && !sharing) download->pause();
  });
  // The first reading has no earlier value and stops nothing. After that, ids which the earlier
  // set did not contain do.
  listen(this, cloudErasedIdsProvider(scope), [this](const auto& before, const auto& now) {
    // The files may hold what was erased for good.
    if (before.value && now.value && !before.value->contains(*now.value)) stopFetching();
  });
  listen(this, cloudWorkspaceProvider, [this](const auto&, const auto&) {
    if (!known()) refresh();  // the account was still being read
  });
  refresh();
}

// --- Actions, one at a time

CloudExportScreenState::Service CloudExportScreenState::service() {
  const auto workspace = store();
  const auto cloud = cloudSignIn();
  // The page keeps the scope it was opened with. After a change of account the sign-in is for
  // another one, and the action fails instead of working there.
  require(workspace && cloud && cloud->scope.scope == scope, "session_changed");
  return std::make_shared<CloudExportService>(workspace, cloud);
}

static std::function<QString()> textOf(const std::exception& failure) {
  // The failure is copied into the function, since the caught exception is gone by the time the
  // text is read.
  if (const auto* told = dynamic_cast<const CloudFailure*>(&failure))
    return [failure = *told] { return failure.message(); };
  qWarning("an export failed: %s", typeid(failure).name());
  return [] { return AppText::translate("操作未完成，原记录未改动。"); };
}

// Returns without a word when something is at work or there is no workspace. The action is taken
// by value, so the coroutine's frame keeps it and its captures alive over the waits.
Job<> CloudExportScreenState::run(std::function<Job<>(Service)> action) {
  if (working() || !store()) co_return;
  failure = lost = nullptr;
  try {
    // This and the service go with the try block, before the handler runs, so a failure is
    // announced after the work has ended.
    const auto work = startWork();
    const auto service = this->service();  // lives until it has done all
    co_await action(service);
    co_return;
  } catch (const std::exception& other) {
    const auto* told = dynamic_cast<const CloudFailure*>(&other);
    if (told && told->code == "export_cancelled" && download) co_return;  // its card says how to go on
    failure = textOf(other);
  }
  emit changed();
  emit refused();
}

QString CloudExportScreenState::failureText() const {
  // The failure of an action goes before one that follow() met.
  return failure ? failure() : lost ? lost() : QString();
}

// --- What the service has

Job<> CloudExportScreenState::refresh() {
  return run([this](Service service) { return load(service); });
}

Job<> CloudExportScreenState::load(Service service) {
  options = co_await exportOptions(*service->cloud);
  // Takes back the wish for media when the options just read do not offer them.
  media = media && hasMedia();
  emit changed();
  if (offered()) co_await loadPage(service, {});
}

Job<> CloudExportScreenState::loadPage(Service service, std::optional<QString> cursor) {
  const auto page = co_await service->page(cursor);
  // Earlier exports lie beyond the limited number that tasks shows at first, so the limit goes as
  // soon as one more page was asked for.
  if (cursor) tasks.showAll();
  nextCursor = page.nextCursor;
}

Job<> CloudExportScreenState::showEarlier() {
  return run([this](Service service) { return loadPage(service, nextCursor); });
}

// Looks after one export that is being packed, without a word to the user unless that fails.
Job<> CloudExportScreenState::follow() {
  const auto all = watch(tasks).valueOr({});
  const auto packing = std::ranges::find_if(all, [](const auto& task) {
    return !task.ended() && !task.cancelRequested && task.job && task.job->packing();
  });
  // Without a route the page counts as being on top.
  const bool looking = AppLifecycle::instance().foreground() && (!route() || route()->top());
  if (packing != all.end() && looking && !working() && store()) {
    // Remembered because a look that succeeds after a failed one must be announced too: it takes
    // the text away.
    const bool wasLost = lost != nullptr;
    try {
      const auto service = this->service();
      co_await service->refresh(packing->id);
      lost = nullptr;
    } catch (const std::exception& other) {
      lost = textOf(other);
    }
    if (lost || wasLost) emit changed();
  }
  showRows();  // others may have expired meanwhile
  // Started again only when this look is over, so two looks never overlap however slow the answer
  // is. The handler above makes sure that a failure does not end the series.
  nextLook.once(10s);
}

void CloudExportScreenState::showRows() {
  const auto names = babiesToChoose();
  const auto api = read(cloudApiProvider);
  std::vector<ListRows::Row> next;
  for (auto task : watch(tasks).valueOr({})) {
    // Has to be set before ready() is asked, as a stored snapshot knows nothing of the clock. If
    // the clock here is 5 minutes ahead, an export that ends at 12:00 is ready until 12:05 by this
    // clock. The task is a copy, so the provider's list stays as it is.
    if (api && task.job) task.job->ahead = api->ahead();
    const auto known = std::ranges::find(names, task.selection.babyId, &Baby::id);
    const QString baby = known == names.end() ? tr("宝宝成长记录") : known->name;
    // An interrupted download is of no use once its export can no longer be fetched.
    if (task.id == interrupted() && !task.ready()) download.reset();
    next.push_back({task.id, [task, baby] { return cloudExportCard(task, baby); }});
  }
  rows.show(std::move(next));
}

// --- A new one

std::vector<CloudExportScreenState::Baby> CloudExportScreenState::babiesToChoose() {
  const auto workspace = data();
  std::vector<Baby> babies;
  for (const auto& record : workspace.babies)
    if (!record.isCreate()) babies.push_back({record.baby.id, record.baby.name});

  // Searching all entries is saved while the list still shares its data with the one searched
  // last. Holding that list also keeps its memory from being used for a new one, which could then
  // pass for the old.
  if (!workspace.entries.isSharedWith(searched)) {
    searched = workspace.entries;
    QSet<QString> found;
    // The user's own entries may name a baby that is not among the records above; it can be chosen
    // for an export all the same.
    for (const auto& entry : workspace.entries)
      if (entry->remote && entry->desired.authorId == store()->scope.accountId)
        found += entry->desired.babyId;
    babiesOfEntries = found.values();
    // A QSet has no fixed order; sorted, the choices keep their places from one search to the
    // next.
    babiesOfEntries.sort();
  }
  for (const QString& id : std::as_const(babiesOfEntries))
    if (std::ranges::find(babies, id, &Baby::id) == babies.end())
      babies.push_back({id, AppText::translate("待核对的宝宝 {0}", {id.left(8)})});
  return babies;
}

QVariantList CloudExportScreenState::babies() {
  QVariantList options;
  for (const auto& [id, name] : babiesToChoose()) options += QVariantMap{{"value", id}, {"label", name}};
  return options;
}

QString CloudExportScreenState::baby() {
  const auto babies = babiesToChoose();
  // When the chosen baby is not in the list, the first one stands in, but chosenBaby is not
  // overwritten and holds again once its baby turns up.
  if (std::ranges::find(babies, chosenBaby, &Baby::id) != babies.end()) return chosenBaby;
  return babies.empty() ? QString() : babies.front().id;
}

void CloudExportScreenState::setBaby(const QString& id) {
  chosenBaby = id;
  emit changed();
}

QString CloudExportScreenState::limits() const {
  if (!offered()) return {};
  // Whole division: 536870912 bytes read as 512 MiB, and a remainder below one MiB is cut off.
  return AppText::translate(
      "每次最多 {0} 条 · {1} MiB · 保留 {2} 小时",
      {options->maxEntries, options->maxJobBytes / 1024 / 1024, options->retentionHours});
}

Job<> CloudExportScreenState::pickRange() {
  const DateQuestion question{.firstDate = QDate(1900, 1, 1),
                              .lastDate = Instant::now().date(),
                              .helpText = [] { return tr("选择发生日期"); }};
  const auto picked = co_await showTandriDateRangePicker(question, range);
  if (!picked) co_return;
  range = *picked;
  emit changed();
}

static Question questionAbout(const CloudExportScope& selection, qint64 hours) {
  // The line break belongs to the optional text, so a part that is not included leaves no empty
  // line behind.
  const auto also = [](bool included, const char* text) {
    return included ? '\n' + AppText::translate(text) : QString();
  };
  return {AppText::translate("生成私密导出包？"),
          AppText::translate(
              "仅包含本人在所选日期内已同步的记录，不包含草稿和未同步修改。\n\n{0} 至 {1}\n{2}{3}{4}\n\n"
              "ZIP 不加密。生成后保留 {5} 小时，请谨慎保存。",
              {selection.fromDate, selection.toDate,
               selection.includeMedia ? AppText::translate("包含处理后的照片/视频")
                                      : AppText::translate("不含媒体文件"),
               also(selection.includeMother, QT_TR_NOOP("包含我的妈妈日记")),
               also(selection.includeTrash, QT_TR_NOOP("包含回收站记录")), hours}),
          AppText::translate("生成导出包")};
}

Job<> CloudExportScreenState::create() {
  if (working() || !offered()) co_return;
  // Fixed before the question, which shows this same selection: what is created is what the user
  // agreed to, whatever changes on the page meanwhile.
  const CloudExportScope selection{.babyId = baby(),
                                   .fromDate = range.from.toString(Qt::ISODate),
                                   .toDate = range.to.toString(Qt::ISODate),
                                   .includeMedia = media,
                                   .includeMother = mother,
                                   .includeTrash = trash};
  const bool agreed = co_await confirm(
      [selection, hours = options->retentionHours] { return questionAbout(selection, hours); });
  if (!agreed) co_return;
  co_await run([selection](Service service) { return service->create(selection); });
  if (!failure) emit created();
}

// --- One that there is

Job<> CloudExportScreenState::goOn(QString id) {
  return run([id](Service service) { return service->submit(id); });
}

Job<> CloudExportScreenState::cancel(QString id) {
  if (working()) co_return;
  const bool agreed = co_await confirm([] {
    return Question{tr("取消这份导出？"), tr("已下载或分享出去的副本无法撤回，原始日记不会删除。"),
                    tr("取消导出")};
  });
  // run() tests working() again, as something else may have begun while the question was open.
  if (agreed) co_await run([id](Service service) { return service->cancel(id); });
}

Job<> CloudExportScreenState::fetch(QString id) {
  if (working()) co_return;
  // An interrupted download was agreed to when it began, so going on with it asks nothing.
  bool agreed = interrupted() == id;
  if (!agreed)
    agreed = co_await confirm([] {
      return Question{
          tr("下载并分享私密文件？"),
          tr("ZIP 未加密，可能包含宝宝照片、视频及妈妈的私密记录。分享后，岚栖无法撤回对方的副本。"),
          tr("下载文件")};
    });
  if (agreed) co_await run([this, id](Service service) { return fetchAndShare(service, id); });
}

static Job<bool> agreesToTheRest(qint64 missing) {
  return confirm([missing] {
    return Question{AppText::translate("有 {0} 个附件未包含", {missing}),
                    AppText::translate("文件缺失或校验未通过，导出包中已列出清单。文字及其他附件已保留。"),
                    AppText::translate("分享其余内容")};
  });
}

// Goes on with the download of this export if there is one.
void CloudExportScreenState::begin(const Service& service, const CloudExportJob& job) {
  // For the same file the old download stays, with what it has received. Only a new one is
  // connected, so progress is not reported twice.
  if (!download || !download->job.sameFile(job)) {
    download = std::make_unique<CloudExportDownload>(service->cloud, job);
    connect(download.get(), &CloudExportDownload::progressed, this, &CloudExportScreenState::progressed);
  }
  fetching = true;
  emit changed();
  emit progressed();
}

// The files lie here until the user has kept them elsewhere, and go with the page at the latest.
Job<> CloudExportScreenState::fetchAndShare(Service service, QString id) {
  // The order matters: the service's present state comes first, then the task is read, which also
  // knows of a cancellation asked for here.
  const auto job = co_await service->refresh(id);
  const auto task = service->tasks().exportTask(id);
  require(job.ready() && !task.cancelRequested && !task.cancelled, "export_not_ready");
  const auto list = co_await exportVolumes(*service->cloud, job);
  require(!list.volumes.empty(), "export_not_ready");

  begin(service, job);
  // Runs on every way out, a thrown failure included. The page may be gone by then, which the
  // QPointer tells.
  const auto end = qScopeGuard([self = QPointer(this)] {
    if (!self) return;
    self->fetching = self->sharing = false;
    // A download that can go on is kept for the next fetch() of this file.
    if (!self->download->canGoOn()) self->download.reset();
    emit self->changed();
    emit self->progressed();
  });
  co_await download->fetch(list.volumes);
  sharing = true;
  emit changed();
  if (job.missing > 0 && !co_await agreesToTheRest(job.missing)) co_return;
  // Comes after the question, which may stay open for long, and right before the files are handed
  // over.
  co_await download->check();
  // If another page lies on top by now, nothing is shared. run() shows no error for this code as
  // long as there is a download.
  require(!route() || route()->top(), "export_cancelled");
  co_await AppFileExport::share(download->paths());
}

void CloudExportScreenState::stopFetching() {
  // While fetchAndShare() is at work it still uses the object, so it is only told to stop, and the
  // guard there clears up. Otherwise it can be dropped at once.
  if (fetching) return download->stop();
  download.reset();
  emit changed();
}

QString CloudExportScreenState::progressText() const {
  if (!download) return {};
  return mebibytes(download->received()) + " / " + mebibytes(download->job.bytes) + " MiB";
}
