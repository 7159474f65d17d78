/*
 * Fetches the reactions to one entry, sends the reader's own, and makes sticker labels and names
 * from the summary that comes back. Loading and reacting draw numbers from one counter, and an
 * answer is kept only while its number is the newest. A new entry, a finished sync or a newly
 * known cloud family can start a load. Once the service has refused the entry, reacting is blocked
 * until another load clears that.
 */
#include "features/cloud_journal/widgets/cloud_journal_reactions.h"

#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_family/services/cloud_family_api.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/services/cloud_journal_api.h"

struct Sticker {
  const char *reaction, *picture, *label;
};
// The stickers are offered in this order. The labels are only marked for translation here and are
// translated when the list is built.
static constexpr Sticker known[]{
    {"hug", "❤️", QT_TR_NOOP("抱抱")},
    {"grow", "🌱", QT_TR_NOOP("长大啦")},
    {"love", "🥰", QT_TR_NOOP("看不够")},
    {"thanks", "🌷", QT_TR_NOOP("辛苦啦")},
};

CloudJournalReactions::CloudJournalReactions() {
  // Whoever refreshes the memories wants to see these, too.
  listen(this, cloudSyncProvider, [this](const auto& before, const auto& now) {
    // Fires on the step from busy to idle. A load during a reaction would take a newer number and
    // make that reaction's answer count for nothing, so it is held back.
    if (before.busy && !now.busy && !busy && !unavailable && !entry.isEmpty()) load();
  });
}

void CloudJournalReactions::setEntry(const QString& id) {
  if (id == entry) return;
  entry = id;
  // Otherwise the counts of the former entry would stand under the new one until the answer comes.
  summary.reset();
  if (!entry.isEmpty()) load();
}

void CloudJournalReactions::setFamily(const QString& id) {
  if (id == family) return;
  family = id;
  emit changed();
}

void CloudJournalReactions::setShared(const QString& familyId) {
  if (familyId == shared) return;
  shared = familyId;
  // A family in the cloud is the sign that a refused entry may be readable by now. If a request is
  // still under way, load() makes this check itself when it ends.
  if (unavailable && !shared.isEmpty()) load();
}

Job<> CloudJournalReactions::load() {
  const int request = ++asked;
  const QString known = shared;
  const auto signIn = cloud = cloudSignIn();
  if (!signIn) co_return;
  loading = true;
  unavailable = false;
  emit changed();
  try {
    const auto answer = co_await journalReactions(*signIn, entry);
    // The newer request now owns the loading flag and will clear it, so it is left alone here.
    if (request != asked) co_return;
    summary = answer;
  } catch (const CloudFailure& failure) {
    if (request == asked) fail(failure);
  }
  loading = false;
  emit changed();
  // While the request ran, unavailable was false, so setShared() could not start a load. If shared
  // went from empty to "f1" before the refusal came, this asks again; the second run starts with
  // "f1" and so does not repeat without another change.
  if (unavailable && shared != known) load();  // the cloud has got it meanwhile
}

void CloudJournalReactions::fail(const CloudFailure& failure) {
  // Any other code, such as that of a broken line, clears the flag, so the reader may try again.
  unavailable = failure.code == "not_found" || failure.code == "reactions_require_shared_entry";
}

Job<> CloudJournalReactions::react(QString reaction) {
  const auto signIn = cloud = cloudSignIn();  // perhaps a newer one than that of the page's first minute
  if (busy || unavailable || !signIn) co_return;
  // Passes over a load that is still under way, whose answer might predate this reaction.
  const int request = ++asked;
  bool unsure = false;
  busy = true;
  emit changed();
  try {
    // An empty reaction takes back the own one: with "hug" set, "hug" sends nothing in its place,
    // while "love" replaces it.
    const auto answer = co_await setJournalReaction(*signIn, entry, reaction == own() ? QString() : reaction);
    if (request == asked) summary = answer;
  } catch (const CloudFailure& failure) {
    fail(failure);
    unsure = !unavailable;
    if (unsure) snackBars()->showAtOnce(tr("暂时未能送出心意，请稍后重试"));
  }
  // Loading is cleared too, since a load that was passed over returns without doing so.
  busy = loading = false;
  emit changed();
  // It may have arrived all the same, or the answer to the first question was passed over.
  if (unsure || (!summary && !unavailable)) load();
}

QVariantList CloudJournalReactions::stickers() const {
  QVariantList all;
  for (const Sticker& one : known) {
    const auto counts = summary ? summary->counts : std::map<QString, qint64>();
    const qint64 count = counts.contains(one.reaction) ? counts.at(one.reaction) : 0;
    QString text = QString::fromUtf8(one.picture) + ' ' + AppText::translate(one.label);
    if (count > 0) text += ' ' + QString::number(count);
    all += QVariantMap{{"value", one.reaction}, {"label", text}};
  }
  return all;
}

QString CloudJournalReactions::nameOf(const QString& account) {
  if (cloud && account == cloud->session.accountId) return tr("我");
  // Members that are not read yet, not found or without a label all end up as "家人".
  const auto all = watch(members.of(family)).valueOr({});
  const auto found = std::ranges::find(all, account, &CloudFamilyMember::accountId);
  return found == all.end() || found->label().trimmed().isEmpty() ? tr("家人") : found->label();
}

QString CloudJournalReactions::names() {
  QStringList all;
  if (!summary) return {};
  for (const auto& item : summary->items) {
    const auto sticker =
        std::ranges::find_if(known, [&](const Sticker& one) { return item.reaction == one.reaction; });
    all += nameOf(item.accountId) + ' ' + QString::fromUtf8(sticker->picture);
  }
  return all.join(" · ");
}
