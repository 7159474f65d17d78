/*
 * Shows which care records the cloud has of one baby and which of them differ here, and carries
 * out what the user decides about them. refresh() reads the conflicts at once and then waits for
 * the records; both lists become rows that are filled by functions. Actions that wait hold the
 * work from startWork() and look at working() again after a question, since another action may
 * have begun meanwhile. Outcomes that are to be told go through end(), which sets the notice and
 * emits both signals.
 */
#include "features/care_sync/screens/cloud_care_records_screen_state.h"

#include <QThreadPool>

#include "core/async/background.h"
#include "features/care_sync/providers/cloud_care_sync_provider.h"
#include "features/care_sync/widgets/cloud_care_texts.h"
#include "ui/dialogs/message_dialog_state.h"

// The page lists no more than this; further() gives the rest. With 5 conflicts, 3 are listed and 2
// remain.
static constexpr int mostConflicts = 3;

CloudCareRecordsScreenState::CloudCareRecordsScreenState(const QString& scope, const QString& babyId,
                                                         const QString& babyName)
    : CloudPageState(scope), babyId(babyId), babyName(babyName) {
  connect(&AppText::instance(), &AppText::languageChanged, this, [this] {
    showRecords();
    showConflicts();
  });
  refresh();
}

// To free tens of thousands of records takes a while: it is done beside the UI thread.
static void letGo(std::optional<Records<CloudCareRecord>> records) {
  QThreadPool::globalInstance()->start([records = std::move(records)]() mutable { records.reset(); });
}
CloudCareRecordsScreenState::~CloudCareRecordsScreenState() { letGo(std::exchange(all, {})); }

CloudCareSyncService& CloudCareRecordsScreenState::sync() {
  // Made at first use and kept for later calls. It throws when nobody is signed in, so callers
  // stay inside a try block.
  if (!service) service = cloudCareSync(scope, babyId);
  return *service;
}

// --- What the cloud has

static Records<CloudCareRecord> newestFirst(Records<CloudCareRecord> records) {
  // The sides are swapped to sort downwards. The id settles equal times, which keeps the order the
  // same from one reading to the next: of "a" and "b", both at 10:00, "b" comes first.
  std::ranges::sort(records, [](const auto& a, const auto& b) {
    return std::forward_as_tuple(b->timeHere(), b->id) < std::forward_as_tuple(a->timeHere(), a->id);
  });
  return records;
}

Job<> CloudCareRecordsScreenState::refresh() {
  const int mine = ++newest;
  notice = nullptr;                 // it may have asked for this
  // An action at work still uses the service, so it must not be replaced then. checkRecovery()
  // calls this in the middle of its work and therefore keeps the one it has.
  if (!working()) service.reset();  // the user may have signed in anew
  reading = true;
  readConflicts();
  std::optional<Records<CloudCareRecord>> found;
  try {
    const auto records = co_await sync().records();
    found = co_await inBackground([records] { return newestFirst(records); });
  } catch (const std::exception&) {
    // The page says so.
  }
  // A later reading has begun. If readings 1 and 2 overlap, `newest` is 2 when the first one
  // returns, so its result is dropped and `reading` stays true for the second.
  if (mine != newest) co_return;
  reading = false;
  // The functions of the rows look up their place in `all`, so new rows must follow at once when
  // it changes. After a failure it becomes empty, which failed() tells the page.
  auto before = std::exchange(all, std::move(found));
  showRecords();
  letGo(std::move(before));
  emit changed();
}

static QString titleOf(const QString& kind, bool deleted) {
  const QString title = careTitle(kind);
  return deleted ? AppText::translate("{0} · 已删除", {title}) : title;
}

static QVariantMap contentOf(const Records<CloudCareRecord>& all, qsizetype place) {
  const CloudCareRecord& record = *all[place];
  QStringList details{careTime(record), careDetails(record)};
  details.removeAll("");
  // Needs the sorted list, in which the records of a day stand together. For the days 3, 3, 2 the
  // headings come at the places 0 and 2.
  const bool beginsDay = place == 0 || careDay(*all[place - 1]) != careDay(record);
  return {{"day", beginsDay ? careDay(record) : QString()},
          {"icon", careIcon(record.kind)},
          {"look", record.deletedAt               ? "deleted"
                   : record.kind == "mother_care" ? "mother"
                                                  : "baby"},
          {"title", titleOf(record.kind, record.deletedAt.has_value())},
          {"details", details.join(" · ")},
          {"version", "v" + QString::number(record.version)}};
}

void CloudCareRecordsScreenState::showRecords() {
  std::vector<ListRows::Row> rows;
  // Counted anew with the rows, since kept() subtracts it from the size of the list: 10 records
  // with 2 deleted leave 8.
  deleted = 0;
  for (qsizetype place = 0; all && place < all->size(); ++place) {
    const CloudCareRecord& record = *all->at(place);
    if (record.deletedAt) ++deleted;
    rows.push_back({record.id, [this, place] { return contentOf(*all, place); }});
  }
  recordRows.show(std::move(rows));
}

// --- What differs

void CloudCareRecordsScreenState::readConflicts() {
  // Emptied first, so that a failure shows as -1 in toCheck() and not as an old number. If only
  // the count fails, the listed conflicts stay and further() is 0.
  conflictCount.reset();
  shown.clear();
  try {
    shown = sync().conflicts(mostConflicts);
    conflictCount = sync().conflictCount();
  } catch (const std::exception&) {
    // The page says so.
  }
  showConflicts();
  emit changed();
}

// The user can only take the cloud's sleep when no other one here is in its way.
static QString overlaps() { return AppText::translate("与本机另一次睡眠的时间重叠，请先更正那一次"); }

static QString detailsOf(const CloudCareConflict& conflict) {
  if (conflict.remote) {
    const QString version = AppText::translate(
        "云端 v{0} · {1}", {conflict.remote->version, careTime(*conflict.remote, "MM-dd HH:mm")});
    return conflict.reason == "sleep_overlap" ? version + " · " + overlaps() : version;
  }
  if (conflict.reason == "refused") {
    const QString why = AppText::translate("云端未保存：内容可能过长或超出范围，修改后会重新上传");
    return conflict.recordTime ? conflict.recordTime->toString("MM-dd HH:mm") + " · " + why : why;
  }
  if (conflict.reason == "cloud_record_missing")
    return AppText::translate("当前云端没有此记录；仅保留本机副本");
  if (conflict.reason == "cloud_record_deleted")
    return AppText::translate("已核验云端删除；保留本机并禁止重传");
  return AppText::translate("恢复历史尚未核对；不会重放旧请求");
}

// What the user can have in place of what is here; empty when there is nothing to choose.
static QString offerOf(const CloudCareConflict& conflict) {
  if (!conflict.remote || conflict.remote->deletedAt) return {};
  if (conflict.localHash) return AppText::translate("采用云端版本");
  const bool deletedHere = conflict.reason != "sleep_overlap";  // else it has never been here
  return deletedHere ? AppText::translate("确认本机删除") : QString();
}

void CloudCareRecordsScreenState::showConflicts() {
  std::vector<ListRows::Row> rows;
  for (const auto& conflict : shown)
    rows.push_back({conflict.cloudId, [conflict] {
                      // The function has its own copy of the conflict, because readConflicts()
                      // clears `shown` before new rows take the place of these.
                      return QVariantMap{
                          {"id", conflict.cloudId},
                          {"title", titleOf(conflict.kind, conflict.remote && conflict.remote->deletedAt)},
                          {"details", detailsOf(conflict)},
                          {"offer", offerOf(conflict)}};
                    }});
  conflictRows.show(std::move(rows));
}

// --- Actions, one at a time

void CloudCareRecordsScreenState::end(std::function<QString()> text) {
  // Kept as a function, so that the notice is put into words in the language of the moment it is
  // read.
  notice = std::move(text);
  if (failed()) snackBars()->showAtOnce(notice());  // it has no place on the page then
  emit changed();
  emit ended();
}

Job<> CloudCareRecordsScreenState::saveHere() {
  if (working() || !all || all->isEmpty()) co_return;
  const auto records = *all;
  const bool agreed = co_await confirm([] {
    return Question{
        tr("保存到本机？"),
        tr("只会新增本机没有的云端记录。已有本机记录不会被覆盖，差异和远端删除会暂停重传并提示核对。"
           "本机照护空间会绑定此账号和宝宝；提醒保持关闭。"),
        tr("确认保存")};
  });
  if (!agreed || working()) co_return;
  notice = nullptr;
  const auto work = startWork();
  // Set before the attempt: only a success or a lapsed sign-in replaces it, and any other failure
  // leaves it standing.
  std::function<QString()> outcome = [] { return tr("保存失败，本机原有记录未被覆盖"); };
  try {
    const CloudCareImportSummary summary = co_await sync().importRecords(records);
    outcome = [summary] {
      return AppText::translate("已保存 {0} 条，{1} 条未变化，{2} 条需人工核对",
                                {summary.saved, summary.unchanged, summary.needsReview});
    };
  } catch (const CloudFailure& failure) {
    if (failure.requiresLogin()) outcome = [] { return tr("当前登录状态已失效，请重新登录"); };
  } catch (const std::exception&) {
    // Told below.
  }
  readConflicts();
  end(outcome);
}

Job<> CloudCareRecordsScreenState::checkRecovery() {
  if (working()) co_return;
  const auto work = startWork();
  std::function<QString()> outcome = [] { return tr("暂时无法核对，原记录和待处理请求已保留"); };
  try {
    const int count = co_await sync().reconcileRecovery();
    // Not awaited: the conflicts are read before its first wait, so conflictCount is already new
    // in the next line. An empty count differs from 0 too, so the user is also told to confirm
    // when the conflicts could not be read.
    refresh();
    const bool toConfirm = count > 0 && conflictCount != 0;
    outcome = [count, toConfirm] {
      return toConfirm ? AppText::translate(
                             "已重新读取 {0} 条记录。请逐条确认云端版本；缺失或已删除的记录继续保留在本机。",
                             {count})
                       : tr("没有待核对的恢复历史");
    };
  } catch (const CloudFailure& failure) {
    outcome = [failure] { return failure.message(); };
  } catch (const std::exception&) {
    // Told below.
  }
  end(outcome);
}

const CloudCareConflict* CloudCareRecordsScreenState::find(const QString& id) const {
  const auto found = std::ranges::find(shown, id, &CloudCareConflict::cloudId);
  return found == shown.end() ? nullptr : &*found;
}

static Question questionAbout(const CloudCareConflict& conflict) {
  if (!conflict.localHash)
    return {
        AppText::translate("确认本机删除？"),
        AppText::translate("这条记录已在本机删除。确认后按刚核对的云端版本继续同步删除，不会重建本机记录。"),
        AppText::translate("确认删除")};
  return {AppText::translate("采用此云端版本？"),
          AppText::translate("{0} · {1}\n确认后替换这条本机记录；若确认期间又有编辑，会保留并要求重新核对。",
                             {careTitle(conflict.kind), careDetails(*conflict.remote)}),
          AppText::translate("确认采用")};
}

static QString changedMeanwhile() { return AppText::translate("记录已变化或暂时无法核对，请刷新后重试"); }

Job<> CloudCareRecordsScreenState::accept(QString id) {
  const auto* found = find(id);
  if (working() || !found) co_return;
  // It has to be a copy, as find() points into `shown`, which a refresh may fill anew while the
  // question is open.
  const CloudCareConflict conflict = *found;  // what the user has before him
  const bool agreed = co_await confirm([conflict] { return questionAbout(conflict); });
  if (!agreed || working()) co_return;
  const auto work = startWork();
  try {
    co_await sync().acceptRemote(conflict);
  } catch (const CloudFailure& failure) {
    end(failure.code == "care_sleep_overlap" ? overlaps : changedMeanwhile);
    co_return;
  } catch (const std::exception&) {
    end(changedMeanwhile);
    co_return;
  }
  readConflicts();
  end([deleted = !conflict.localHash] {
    return deleted ? tr("已确认删除，下一次同步将提交删除请求") : tr("已采用核对后的云端版本");
  });
}

void CloudCareRecordsScreenState::keepLocal(const QString& id) {
  // Nothing is waited for here, so the pointer holds until readConflicts() clears `shown`. Only a
  // failure goes through end(); a success emits no `ended`.
  const auto* conflict = find(id);
  if (working() || !conflict) return;
  try {
    sync().keepLocal(*conflict);
    notice = nullptr;  // of what was done before
    readConflicts();
  } catch (const std::exception&) {
    end(changedMeanwhile);
  }
}
