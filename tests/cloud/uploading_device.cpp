/*
 * Drives one machine's uploads against a simulated service, on a clock that moves on when the
 * event loop has nothing to do. The constructor opens the way for sending, starts the upload
 * store, and creates and syncs a baby to which drafts can belong. Waiting is done by calling turn
 * until the job in question has ended.
 */
#include "cloud/uploading_device.h"

#include <QDirIterator>
#include <QtTest>

#include "features/cloud_workspace/services/cloud_journal_api.h"
#include "support/test_media.h"

using namespace std::chrono_literals;

// Hands the piece straight to the sign-in and ignores the flag. The piece is a parameter held by
// the coroutine, so it lives until the reply is there.
struct OpenExchange : CloudChunkExchange {
  Job<Json> send(std::shared_ptr<CloudSignIn> cloud, CloudCall piece, bool) override {
    co_return co_await cloud->send(piece);
  }
};

void sendOpenly(TestApp& app) {
  app.container.override(cloudChunkExchangeProvider, [] { return std::make_unique<OpenExchange>(); });
  cloudUploadNetworkProvider.set(CloudUploadNetworkState{
      .supported = true, .online = true, .wifi = true, .expensive = false, .constrained = false});
}

UploadingDevice::UploadingDevice() {
  sendOpenly(app);
  start();
  machine.babies().createBaby({.name = "Mimi", .gender = "girl"});
  sync();
}
UploadingDevice::~UploadingDevice() {
  // During unwinding the test already has its failure, so the complaints are compared only on a
  // normal exit.
  if (!std::uncaught_exceptions()) QCOMPARE(service.complaints(), QStringList());
}

void UploadingDevice::start() {
  // The id stays the same across kills, while the folder is asked for anew, so the new store works
  // on the copied files.
  uploads = std::make_shared<CloudUploadStore>(machine.store, "1a1a1a1a-1111-4111-8111-111111111111",
                                               machine.disk.home());
}
void UploadingDevice::kill() {
  QThreadPool::globalInstance()->waitForDone();  // its files are copied
  machine.kill();
  start();
}
void UploadingDevice::sync() {
  const SyncPass pass(machine);
  while (!pass.outcome) turn();
  QCOMPARE(*pass.outcome, "");
}

void UploadingDevice::erase(const QString& entryId) {
  const auto preview = resultOf(journalErasurePreview(*machine.cloud, entryId));
  resultOf(eraseJournal(*machine.cloud, preview));
  sync();
}

// Time stands still while files are read.
void UploadingDevice::turn() {
  // Asked before the events are processed: a reader that finishes in between may post its result
  // too late for this round, and the clock must not move before that result is handled.
  const bool reading = QThreadPool::globalInstance()->activeThreadCount() > 0;
  // If anything was handled, more may follow from it, so neither sleep nor a step of the clock is
  // due yet.
  if (QAbstractEventDispatcher::instance()->processEvents(QEventLoop::AllEvents)) return;
  if (reading)
    QThread::usleep(100);
  else
    clock.pass(1s);
}

CloudDraft UploadingDevice::draft() {
  return CloudDraftStore(*machine.store).openDraft(machine.babies().babies().at(0).baby.id);
}

QString UploadingDevice::pathOf(const JournalMedia& photo) const {
  return machine.disk.home() + "/growth_media/" + photo.relativePath;
}

// The look changes both the width and the filler, so photos of different looks differ in content.
// With look 2 and 3 chunks the picture is 42 by 30, and the file is filled with bytes of value 2
// up to two chunk sizes plus 1002 bytes.
JournalMedia UploadingDevice::photo(int look, int chunks) {
  QBuffer png;
  testPhoto({40 + look, 30}).save(&png, "PNG");
  QByteArray bytes = png.data();
  if (chunks > 1)  // readers take no notice of what follows the picture
    bytes.resize((chunks - 1) * CloudUploadInput::chunkSize + 1000 + look, char(look));
  // Size and hash are taken after the filling, so that the record describes the file as it lies on
  // the disk.
  JournalMedia photo{.id = newCloudID(), .mimeType = "image/png", .byteSize = bytes.size()};
  photo.relativePath = photo.id + ".png";
  photo.sha256 = QCryptographicHash::hash(bytes, QCryptographicHash::Sha256).toHex();
  photo.provenance = JournalProvenance::decodedPhoto;
  QDir().mkpath(QFileInfo(pathOf(photo)).path());
  QFile file(pathOf(photo));
  if (!file.open(QFile::WriteOnly) || file.write(bytes) != bytes.size()) qFatal("no photo");
  return photo;
}

NewCloudUpload UploadingDevice::upload(const JournalMedia& photo, const CloudDraft& draft) const {
  return {.path = pathOf(photo), .record = photo, .draft = draft};
}
QString UploadingDevice::add(const JournalMedia& photo, const CloudDraft& draft) {
  // Two uploads added one after the other thus never share a moment.
  clock.pass(1s);
  CloudUploadPreparation preparation(uploads);
  return resultOf(preparation.add(upload(photo, draft))).id;
}

QStringList UploadingDevice::files() const {
  QStringList found;
  QDirIterator all(machine.disk.home() + "/cloud_uploads", QDir::Files | QDir::Hidden | QDir::System,
                   QDirIterator::Subdirectories);
  while (all.hasNext()) found += all.next();
  return found;
}

std::unique_ptr<CloudUploadRun> UploadingDevice::run(const QStringList& ids,
                                                     CloudUploadRun::Options options) const {
  return std::make_unique<CloudUploadRun>(uploads, machine.cloud, ids, options);
}
QStringList UploadingDevice::finish(const QStringList& ids, CloudUploadRun::Options options) {
  // The run is held here until its work has ended, and its errors are read only then.
  const auto all = run(ids, options);
  const auto work = all->work();
  while (!work.done()) turn();
  QStringList codes;
  for (const auto& [id, code] : all->errors) codes += code;
  return codes;
}
