/*
 * Drives the program without a window against a CloudService, in time that the test controls.
 * until() runs the event loop and moves the clock when neither events nor pool threads are at
 * work. answer(), choose() and compose() wait through it for their screen or its data before they
 * go on.
 */
#include "cloud/community_world.h"

#include <QAbstractEventDispatcher>
#include <QThreadPool>

#include "cloud/test_account.h"
#include "ui/dialogs/message_dialog_state.h"

using namespace std::chrono_literals;

CommunityWorld::CommunityWorld() {
  goOnline(service);
  app.navigator.push(std::make_unique<ScreenState>());
  signIn(service);
  cloud = cloudSignIn();
}
CommunityWorld::~CommunityWorld() {
  if (!service.complaints().isEmpty()) qFatal("%s", qPrintable(service.complaints().join('\n')));
}

// It may still be that one coroutine goes on with another: each takes a turn of the event loop.
static bool nothingHappens() {
  if (QAbstractEventDispatcher::instance()->processEvents(QEventLoop::AllEvents)) return false;
  return QThreadPool::globalInstance()->activeThreadCount() == 0;
}

void CommunityWorld::until(const std::function<bool()>& condition) {
  // The limit counts by the test clock: a wait that cannot end aborts after about 36,000 idle
  // steps of 100ms.
  const auto limit = clock.now() + 1h;
  while (!condition()) {
    if (nothingHappens()) clock.pass(100ms);
    if (clock.now() > limit) qFatal("it never comes to that");
  }
}

void CommunityWorld::settle() {
  // Any activity sets the count back to 0, so it takes 50 quiet turns in a row. The clock stands
  // still here: what waits for a later time goes on waiting.
  for (int quiet = 0; quiet < 50;) quiet = nothingHappens() ? quiet + 1 : 0;
}

QString CommunityWorld::question() const {
  const auto* asked = qobject_cast<MessageDialogState*>(app.navigator.routes().back()->screen());
  return asked ? asked->title() : QString();
}
void CommunityWorld::answer(bool agree) {
  until([&] { return !question().isEmpty(); });
  qobject_cast<MessageDialogState*>(app.navigator.routes().back()->screen())->choose(agree);
  settle();
}
void CommunityWorld::choose(const QStringList& files) {
  until([&] { return app.navigator.routes().back()->screen()->inherits("OpenFileDialogState"); });
  app.navigator.routes().back()->close(files);
}

CommunityComposerState& CommunityWorld::compose() {
  auto& composer = open<CommunityComposerState>(cloud, CommunityChoice{"newborn", "treehole"}, "");
  until([&] { return !composer.loading(); });
  return composer;
}
