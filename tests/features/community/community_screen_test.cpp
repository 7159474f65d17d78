#include <QtTest>

#include "cloud/cloud_window.h"
#include "features/community/screens/community_screen_state.h"

class CommunityScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void look() {
    CloudWindow cloud;
    cloud.service.openCommunity();
    cloud.window.app.navigator.push(std::make_unique<CommunityScreenState>());
    QTest::qWait(3000);
    cloud.window.view.grabWindow().save("/tmp/community33/page.png");
  }
};

QTEST_MAIN(CommunityScreenTest)
#include "community_screen_test.moc"
