// An entry among people: what the family leaves on it, and how it is erased for all.
#include <QtTest>

#include "cloud/cloud_window.h"
#include "cloud/routes.h"
#include "features/cloud_journal/providers/cloud_erasure_provider.h"
#include "features/cloud_journal/widgets/cloud_journal_reactions.h"
#include "features/cloud_workspace/services/cloud_journal_api.h"
#include "features/account/providers/cloud_account_provider.h"

using namespace std::chrono_literals;

struct Shared : CloudWindow {
  Shared() {
    store().configure(true, false);
    entry = service.writeEntry(address, "一起看雪").id;
    const QString family = newCloudID(), me = accountOf(service.state, address).id;
    grandma = accountOf(service.state, "grandma@home.example").id;
    service.state.families[family] = {.babyId = service.state.babies.begin()->first};
    service.join(family, me, "owner");
    service.join(family, grandma, "viewer");
    service.changeEntry(entry, {{"family_id", family}});
    sync();
    reactions.setFamily(family);
  }
  QString own() const {
    for (const auto& one : reactions.property("stickers").toList())
      if (one.toMap()["own"].toBool()) return one.toMap()["reaction"].toString();
    return {};
  }
  Job<> erase() {
    const auto cloud = cloudSignIn();
    const auto preview = co_await journalErasurePreview(*cloud, entry);
    co_await holderOf(cloudErasuresProvider).erase(preview);
  }

  QString entry, grandma;
  CloudJournalReactions reactions;
};

class CloudJournalPeopleTest : public QObject {
  Q_OBJECT

 private slots:
  void aSlowFirstLoadTakesNoHeartBack() {
    Shared all;
    all.service.next("GET /v1/journal/" + all.entry.toUtf8() + "/reactions").delay(5s);
    all.reactions.setEntry(all.entry);
    all.reactions.react("hug");
    QTRY_COMPARE(all.own(), "hug");
    all.clock.pass(5s);
    QTest::qWait(20);
    QCOMPARE(all.own(), "hug");
    all.reactions.react("hug");
    QTRY_COMPARE(all.own(), "");
  }
};

QTEST_MAIN(CloudJournalPeopleTest)
#include "cloud_journal_people_test.moc"
