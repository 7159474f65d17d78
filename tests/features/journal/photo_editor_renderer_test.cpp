/*
 * Checks how edited photos are rendered, stored, refused and restored. The first test reckons each
 * pixel a second time with its own simple formulas and compares it with the renderer. The others
 * go through the repository: a photo is imported, put into a stored draft and edited there, and
 * then the draft and the files on disk are examined. One test starts this same program again with
 * the word "edit" and kills it in the middle of its work, which is why main is written out here.
 */
#include "features/journal/services/photo_editor_renderer.h"

#include <QtTest>

#include "core/runtime/failure.h"
#include "features/journal/providers/journal_provider.h"
#include "support/job_result.h"
#include "support/test_app.h"
#include "support/test_media.h"

using Values = PhotoEditValues;

// Where a pixel of the photo lies once it is turned.
static QPoint turned(QPoint at, QSize photo, int quarterTurns) {
  // In a photo of 60 by 40, the corner (0, 0) goes to (39, 0) after one turn, to (59, 39) after
  // two and to (0, 59) after three.
  switch (quarterTurns) {
    case 1:
      return {photo.height() - 1 - at.y(), at.x()};
    case 2:
      return {photo.width() - 1 - at.x(), photo.height() - 1 - at.y()};
    case 3:
      return {at.y(), photo.width() - 1 - at.x()};
    default:
      return at;
  }
}

// The expected colour, reckoned without the renderer's help. Rounding and clamping come last, once
// for each channel, and alpha stays. With brightness 0.5 and warmth -1, a red of 200 becomes 200 *
// 0.8 + 32 = 192 and a blue of 50 becomes 50 * 1.2 + 32 = 92.
static QRgb adjusted(QRgb pixel, const PhotoEditRecipe& recipe) {
  const double light = 64 * recipe->brightness, tint = 0.2 * recipe->warmth;
  const auto level = [](double value) { return std::clamp(int(std::lround(value)), 0, 255); };
  return qRgba(level(qRed(pixel) * (1 + tint) + light), level(qGreen(pixel) + light),
               level(qBlue(pixel) * (1 - tint) + light), qAlpha(pixel));
}

class PhotoEditorRendererTest : public QObject {
  Q_OBJECT

 private slots:
  void init() {
    app = std::make_unique<TestApp>();
    repository = read(journalRepositoryProvider);
  }
  void cleanup() {
    // The repository goes first, while the app it was read from still exists.
    repository.reset();
    app.reset();
  }

  void everyPixelFollowsTheRecipe() {
    QImage clear = testPhoto({60, 40}).convertToFormat(QImage::Format_ARGB32);
    // A diagonal of pixels with alpha from 0 to 116, to show that transparency survives the colour
    // change.
    for (int x = 0; x < 30; ++x) clear.setPixel(x, x, qRgba(200, 100, 50, 4 * x));
    const Values edits[]{{},
                         {.crop = {0.25, 0, 0.75, 0.5}, .brightness = 0.5, .warmth = -1},
                         {.brightness = -1, .warmth = 1, .masks = {{0.1, 0.1, 0.4, 0.3}, {0, 0.9, 1, 1}}},
                         {.crop = {0.3, 0.3, 0.6, 0.9}, .masks = {{0, 0, 0.4, 0.5}}}};
    // Two photos, four edits and four turns make 32 renderings. The values are copied in the loop,
    // so turning them leaves the list as it is.
    for (const QImage& photo : {testPhoto({60, 40}), clear})
      for (Values values : edits)
        for (values.quarterTurns = 0; values.quarterTurns < 4; ++values.quarterTurns) {
          const PhotoEditRecipe recipe(values);
          const QImage rendered = PhotoEditorRenderer::render(photo, recipe);
          // Crop and masks are measured on the photo after it is turned, so both need the turned
          // size: 40 by 60 after one turn.
          const QSize whole = recipe.rotatedSize(photo.size()).toSize();
          const QRect crop = PhotoEditRecipe::pixels(values.crop, whole);
          QCOMPARE(rendered.size(), crop.size());
          for (int y = 0; y < photo.height(); ++y)
            for (int x = 0; x < photo.width(); ++x) {
              const QPoint at = turned({x, y}, photo.size(), values.quarterTurns);
              // Turning is one to one, so a walk over all pixels of the photo meets each pixel of
              // the crop exactly once.
              if (!crop.contains(at)) continue;
              const bool covered = std::ranges::any_of(values.masks, [&](const auto& mask) {
                return PhotoEditRecipe::pixels(mask, whole).contains(at);
              });
              // A mask hides the photo fully: its colour is neither brightened nor tinted.
              QCOMPARE(rendered.pixel(at - crop.topLeft()),
                       covered ? PhotoEditRecipe::maskColor : adjusted(photo.pixel(x, y), recipe));
            }
        }
  }

  void anEditedCopyTakesThePlaceOfThePhoto() {
    const auto first = import(testPhoto({90, 120}));
    const QByteArray original = content(first);
    const PhotoEditRecipe recipe({.quarterTurns = 1, .crop = {0, 0, 0.5, 1}, .masks = {{0, 0, 0.2, 0.2}}});
    auto draft = edit(draftOf(first), recipe);
    QCOMPARE(failure, QString());
    const auto edited = draft.media.first();
    // 90 by 120 is 120 by 90 once turned, and the left half of that is 60 by 90.
    QCOMPARE(QSize(*edited.width, *edited.height), QSize(60, 90));
    QCOMPARE(edited.provenance, JournalProvenance::editedPhoto);
    QCOMPARE(edited.recipe->toMap(), recipe.toMap());
    QCOMPARE(edited.photoVersions().last().id, first.id);
    // The mask covers a fifth of the turned photo, 24 by 18 pixels from the corner, so (3, 3) lies
    // well inside it.
    QCOMPARE(QImage::fromData(content(edited)).pixel(3, 3), PhotoEditRecipe::maskColor);
    QCOMPARE(content(first), original);
    QCOMPARE(result(repository->save(draft)).version, 1);

    draft = repository->openDraft(*repository->entries().entries.first());
    // The earlier version must outlast saving the draft as an entry and opening it again, or there
    // would be nothing to go back to.
    QCOMPARE(result(repository->restorePhoto(draft, edited.id)).media.first().id, first.id);
  }

  void aPhotoIsEditedThirteenTimesAtMost() {
    auto draft = draftOf(import(testPhoto({8, 8})));
    // The imported photo counts as the first version, so the loop starts at 1 and fills the list
    // exactly. The edit after it is one too many.
    for (int i = 1; i < JournalMedia::mostVersions; ++i) draft = edit(draft, {});
    QCOMPARE(failure, QString());
    edit(draft, {});
    QCOMPARE(failure, "暂时无法继续编辑这张照片，可恢复最初副本后重试");
    // One file for each version: the refused edit left none behind.
    QCOMPARE(files().size(), JournalMedia::mostVersions);
  }

  void whatIsNotAsRecordedIsLeftAlone() {
    const auto photo = import(testPhoto({40, 30}));
    // Stores a draft whose record of the photo differs in one point from the file on disk, tries
    // to edit it and gives the message.
    const auto refusal = [&](auto change) {
      JournalMedia other = photo;
      change(other);
      edit(draftOf(other), {});
      return failure;
    };
    QCOMPARE(refusal([](auto& media) { media.byteSize += 1; }), "这张照片暂时无法编辑，请检查本机副本");
    QCOMPARE(refusal([](auto& media) { media.relativePath = "gone.png"; }),
             "这张照片暂时无法编辑，请检查本机副本");
    QCOMPARE(refusal([](auto& media) { media.sha256 = QString(64, '0'); }), "照片校验失败，未进行修改");
    QCOMPARE(refusal([](auto& media) { media.width = 41; }), "照片尺寸无法核对或超过本机编辑上限");
    QCOMPARE(refusal([](auto& media) { media.height = {}; }), "照片尺寸无法核对或超过本机编辑上限");

    std::stop_source stop;
    stop.request_stop();
    result(repository->editPhoto(draftOf(photo), photo.id, {}, stop.get_token()));
    // Which message a stopped edit gives is left open, but it must not pass for a success.
    QVERIFY(!failure.isEmpty());
    // Just the imported photo: neither the refused edits nor the stopped one wrote a copy.
    QCOMPARE(files().size(), 1);
  }

  void thePreviewIsReduced() {
    const auto preview = [&](QSize size) {
      QImage photo(size, QImage::Format_RGB32);
      photo.fill(Qt::red);
      return result(repository->media().photoPreview(import(photo))).size();
    };
    // The longer side is brought down to 1600, here by 0.8, which makes 1500 into 1200. In the
    // next, 3 * 0.4 = 1.2 becomes one pixel, and a photo that is small already keeps its size.
    QCOMPARE(preview({2000, 1500}), QSize(1600, 1200));
    QCOMPARE(preview({3, 4000}), QSize(1, 1600));
    QCOMPARE(preview({1, 1}), QSize(1, 1));
  }

  // The draft names a photo that is whole, and every earlier version of it, however the program ended.
  void aKilledEditLosesNothing() {
    const auto first = import(testPhoto({900, 700}));
    const auto draft = draftOf(first);
    for (int i = 0; i < 6; ++i) {
      QProcess program;
      program.start(QCoreApplication::applicationFilePath(), {"edit"});
      // The other program says when it is about to begin, so the time it takes to start does not
      // count in the wait below.
      QVERIFY(program.waitForReadyRead());
      // From 90 to 640 milliseconds, so that the kill falls into a different moment of the work
      // each time.
      QTest::qWait(90 + 110 * i);
      program.kill();
      program.waitForFinished();
      // Read anew from what is stored, as the draft held here knows nothing of the other program's
      // edits.
      const auto kept = repository->openDraft(draft).media.first().photoVersions();
      QCOMPARE(kept.last().id, first.id);
      for (const auto& version : kept) QCOMPARE(QImage::fromData(content(version)).size(), QSize(900, 700));
    }
    // Without this, the test would also pass if the other program had never written a copy.
    QVERIFY(files().size() > 1);
  }

 private:
  // Empty if the file cannot be opened, so a lost file shows up as a failed comparison.
  QByteArray content(const JournalMedia& media) const {
    QFile file(repository->media().fileFor(media));
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
  }
  QStringList files() const { return QDir(repository->media().root()).entryList(QDir::Files); }

  template<class T>
  T result(Job<T> job) {
    return resultOf(std::move(job), failure);
  }
  // Each photo is written to the same path before it is imported, so an import replaces the chosen
  // file of the one before.
  JournalMedia import(const QImage& photo) {
    const QString path = app->folder.filePath("chosen.png");
    photo.save(path);
    return result(repository->media().importPhoto(path));
  }
  // The draft is stored as well as returned: editing compares it with the stored one, and the
  // program that gets killed finds it there.
  JournalEntry draftOf(const JournalMedia& photo) const {
    const auto draft = repository->createDraft().edit({.media = QList{photo}});
    repository->saveDraft(draft);
    return draft;
  }
  JournalEntry edit(const JournalEntry& draft, const PhotoEditRecipe& recipe) {
    return result(repository->editPhoto(draft, draft.media.first().id, recipe, {}));
  }

  std::unique_ptr<TestApp> app;
  std::shared_ptr<JournalRepository> repository;
  QString failure;
};

// Run by the test above as another program, which edits the photo of the one draft until it is killed.
static int editForever() {
  Container container;
  const auto repository = read(journalRepositoryProvider);
  puts("ready");
  // Output into a pipe is held back until the buffer is full. Unflushed, the word would not arrive
  // and the test would wait in vain.
  fflush(stdout);
  for (;;) {
    const auto draft = *repository->drafts().entries.first();
    const auto& photo = draft.media.first();
    // At the limit the first photo is restored, so the work never runs out and the kill may also
    // hit a restore.
    if (photo.photoVersions().size() < JournalMedia::mostVersions)
      resultOf(repository->editPhoto(draft, photo.id, PhotoEditRecipe({.brightness = 0.1}), {}));
    else
      resultOf(repository->restorePhoto(draft, photo.id));
  }
}

int main(int count, char** words) {
  QGuiApplication app(count, words);
  // Must come before qExec, which would take the word for the name of a test function.
  if (app.arguments().value(1) == "edit") return editForever();
  PhotoEditorRendererTest test;
  return QTest::qExec(&test, count, words);
}
#include "photo_editor_renderer_test.moc"
