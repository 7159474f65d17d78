/*
 * Checks that a media store takes in photos as plain upright PNG files and videos as exact copies,
 * and that refused, cancelled or failed imports leave no file behind. Most tests write bytes to
 * one chosen file, let the store import it, and compare the returned record, the stored file and
 * the last failure message. Helpers build awkward input by patching encoded files at fixed places
 * of their formats. The program has two roles: started with the word import it does nothing but
 * import, so that a test can kill it in the middle of its work.
 */
#include "features/journal/services/journal_media_store.h"

#include <sys/resource.h>

#include <QColorSpace>
#include <QImageReader>
#include <QtEndian>
#include <QtTest>
#include <csignal>

#include "core/runtime/failure.h"
#include "support/job_result.h"
#include "support/test_app.h"
#include "support/test_media.h"

static const QByteArray movingGif = QByteArray::fromHex(
    "47494638396101000100800000000000ffffff"
    "21f904000a0000002c00000000010001000002024401"
    "0021f904000a0000002c00000000010001000002024401003b");

// WEBP and TIFF need Qt's image plug-ins; without them nothing is written and the result is empty.
static QByteArray encoded(const QImage& image, const char* format) {
  QByteArray bytes;
  QBuffer buffer(&bytes);
  buffer.open(QBuffer::WriteOnly);
  image.save(&buffer, format);
  return bytes;
}
static QByteArray png(const QImage& image) { return encoded(image, "PNG"); }

// Stored lying, with the hint to turn it, as phones and other programs leave screenshots and copies.
static QByteArray upright(const QImage& seen, bool webp) {
  const auto hint = QByteArray::fromHex("49492a0008000000010012010300010000000600000000000000");
  // Turned back by a quarter, so that a reader which obeys the hint sees the picture as it was
  // passed in.
  QImage stored = seen.transformed(QTransform().rotate(-90));
  // Only names the colour space; the pixels are not converted.
  stored.setColorSpace(seen.colorSpace());
  QByteArray file = encoded(stored, webp ? "WEBP" : "PNG");
  // A PNG starts with 8 bytes of signature and 25 of header chunk, so 33 is the first place for
  // another chunk. Its length 0x1a is the 26 bytes of the hint, and the last four bytes are the
  // checksum: a changed hint needs new values for both.
  if (!webp)
    return file.insert(33, QByteArray::fromHex("0000001a") + "eXIf" + hint + QByteArray::fromHex("b7481129"));
  file += "EXIF" + QByteArray::fromHex("1a000000") + hint;
  // The RIFF header counts all bytes after its first 8, so it has to grow with the appended chunk.
  qToLittleEndian(quint32(file.size() - 8), file.data() + 4);
  return file;
}

static QByteArray withSecondPage(QByteArray tiff) {
  // Bytes 4 to 7 of a TIFF tell where its first directory lies: a count of 2 bytes, 12 bytes for
  // each field, then the place of the next directory. With 10 fields that last part starts 122
  // bytes in.
  const auto first = qFromLittleEndian<quint32>(tiff.data() + 4);
  const auto size = 2 + 12 * qFromLittleEndian<quint16>(tiff.data() + first);
  const QByteArray page = tiff.mid(first, size) + QByteArray(4, '\0');
  // Links the first directory to the old end of the file, where the copy is appended. The copy
  // refers to the same pixels and ends in a zero, so no third page follows.
  qToLittleEndian(quint32(tiff.size()), tiff.data() + first + size);
  return tiff + page;
}

// As cameras and phones write raw photos: the first picture says that it is a small copy of another one.
static QByteArray asSmallCopy(QByteArray tiff) {
  const auto first = qFromLittleEndian<quint32>(tiff.data() + 4);
  const auto fields = qFromLittleEndian<quint16>(tiff.data() + first);
  const QByteArray list = tiff.mid(first + 2, 12 * fields);
  // The header now leads to the old end of the file, where a new directory is built from a blank
  // count, one more field and the copied ones. This has to happen before the file grows.
  qToLittleEndian(quint32(tiff.size()), tiff.data() + 4);
  tiff += QByteArray(2, '\0') + QByteArray::fromHex("fe0004000100000001000000") + list + QByteArray(4, '\0');
  // Fills in the blank count, found through the header that was just changed.
  qToLittleEndian(quint16(fields + 1), tiff.data() + qFromLittleEndian<quint32>(tiff.data() + 4));
  return tiff;
}

// As a copy that broke off leaves it.
static QByteArray halfOf(const QByteArray& file) { return file.first(file.size() / 2); }

// QtTest uses one object for all tests and calls init before each. init does not reset failure, so
// the checks for an empty message rely on resultOf clearing it after a success.
class JournalMediaStoreTest : public QObject {
  Q_OBJECT

 private slots:
  void init() {
    app = std::make_unique<TestApp>();
    store = std::make_unique<JournalMediaStore>(app->folder.path());
  }

  // Nine files of the same picture, differing in format, depth, colour space and turning, all have
  // to end as the same upright PNG without place, profile or hint.
  void aPhotoKeepsItsPixelsAndNothingElse() {
    QImage seen = testPhoto({90, 120});
    seen.setColorSpace(QColorSpace::SRgb);
    QImage wide = seen.convertedToColorSpace(QColorSpace::DisplayP3);
    wide.setText("Comment", "31.2304 N, 121.4737 E");
    const QByteArray files[]{uprightJpeg(seen),
                             uprightJpeg(wide),
                             heic(seen, false),
                             heic(seen, true),
                             heic(seen, true, true),
                             png(wide),
                             png(seen.convertToFormat(QImage::Format_RGBA64)),
                             upright(seen, false),
                             upright(wide, true)};
    for (const auto& bytes : files) {
      const auto media = import(bytes);
      QCOMPARE(failure, QString());
      // A photo that was not turned would be 120 by 90 here instead of 90 by 120.
      QCOMPARE(QSize(*media.width, *media.height), seen.size());
      QCOMPARE(media.provenance, JournalProvenance::decodedPhoto);
      QCOMPARE(media.relativePath, media.id + ".png");
      const QByteArray stored = content(store->fileFor(media));
      QCOMPARE(media.byteSize, stored.size());
      QVERIFY(!stored.contains("31.2304") && !stored.contains("iCCP") && !stored.contains("eXIf"));
      const QImage kept = QImage::fromData(stored);
      // One point in the upper part must be red and one in the lower part blue. Wrong turning
      // swaps or moves them, and wide colours kept without conversion would shift the values.
      const QColor top = kept.pixelColor(45, 20), bottom = kept.pixelColor(45, 100);
      QVERIFY2(std::abs(top.red() - 230) < 12 && top.blue() < 32 && std::abs(bottom.blue() - 230) < 12,
               qPrintable(top.name() + bottom.name()));
      verify(media);
      QCOMPARE(failure, QString());
    }
  }

  void whatCannotBeKeptIsRefused() {
    QByteArray movingPng = png(testPhoto({8, 8}));
    // The moving mark goes in right behind the header: 8 bytes of content and 4 of checksum, all
    // zero.
    movingPng.insert(33, QByteArray::fromHex("00000008") + "acTL" + QByteArray(12, '\0'));
    QByteArray hugePiece = png(testPhoto({8, 8}));
    // This chunk claims almost 2 GiB, far more than the file holds.
    hugePiece.insert(33, QByteArray::fromHex("7fffff00") + "tEXt");
    // The limits are tried at their edges. 6000 by 5334 makes 32,004,000 pixels, just over 32
    // million, and one bit per pixel keeps that file small. 35 MB are 36,700,160 bytes: one more
    // is refused for its size, while exactly that many get past this check and fail as unreadable.
    const std::pair<QByteArray, const char*> files[]{
        {hugePiece, "无法读取照片，请重新选择"},
        {movingGif, "暂不支持动态图片，请选择静态照片"},
        {movingPng, "暂不支持动态图片，请选择静态照片"},
        {withSecondPage(encoded(testPhoto({8, 8}), "TIFF")), "暂不支持动态图片，请选择静态照片"},
        {png(QImage(6000, 5334, QImage::Format_Mono)), "这张照片超过 3200 万像素，请选择较小的副本"},
        {QByteArray(36'700'161, 'x'), "这张照片超过本机导入上限 35 MB，请选择较小的副本"},
        {QByteArray(36'700'160, 'x'), "无法读取照片，请重新选择"},
        {"<svg xmlns='http://www.w3.org/2000/svg' width='9' height='9'/>", "无法读取照片，请重新选择"},
        {halfOf(png(testPhoto({90, 90}))), "无法读取照片，请重新选择"},
        {halfOf(uprightJpeg(testPhoto({900, 900}))), "无法读取照片，请重新选择"},
        {halfOf(encoded(testPhoto({900, 900}), "WEBP")), "无法读取照片，请重新选择"},
        {halfOf(encoded(testPhoto({900, 900}), "BMP")), "无法读取照片，请重新选择"},
        {halfOf(encoded(testPhoto({900, 900}), "TIFF")), "无法读取照片，请重新选择"},
        {asSmallCopy(encoded(testPhoto({64, 48}), "TIFF")), "无法读取照片，请重新选择"},
        {heic(testPhoto({90, 90}), false).left(700), "无法读取照片，请重新选择"},
    };
    for (const auto& [bytes, reason] : files) {
      import(bytes);
      // The message shows the first four bytes to tell which file it was, so each file needs at
      // least four.
      QVERIFY2(failure == reason, qPrintable(failure + " for " + bytes.first(4).toHex()));
    }
    QCOMPARE(QDir(store->root()).entryList(QDir::Files), QStringList());
  }

  void aVideoIsCopiedByteForByte() {
    const struct {
      const char* kind;
      bool upright;
      QString ending, type;
      QSize frame;
    } videos[]{{"mp4", false, ".mp4", "video/mp4", {96, 64}},
               {"mov", true, ".mov", "video/quicktime", {64, 96}}};
    // The upright video reports its sides as seen, 64 by 96. Its content stays as it was, hint
    // included.
    for (const auto& video : videos) {
      writeVideo(chosen(), 2, video.upright, video.kind);
      double part = 0;
      const auto media =
          result(store->importVideo(chosen(), {}, Progress(this, [&](double p) { part = p; })));
      QCOMPARE(failure, QString());
      QCOMPARE(media.relativePath, media.id + video.ending);
      QCOMPARE(media.mimeType, video.type);
      QCOMPARE(QSize(*media.width, *media.height), video.frame);
      QVERIFY(*media.durationMs > 1700 && *media.durationMs <= 2000);
      QCOMPARE(content(store->fileFor(media)), content(chosen()));
      // Waited for, as the last progress may arrive after the job is done.
      QTRY_COMPARE(part, 1);
      verify(media);
      QCOMPARE(failure, QString());
    }

    const QByteArray whole = content(chosen());
    write(whole.left(200));
    result(store->importVideo(chosen()));
    QCOMPARE(failure, "请选择可播放的 MP4 或 MOV 视频");
    // The added box announces 4096 bytes but only 107 are there, so the file breaks off although
    // the video before it is whole.
    write(whole + QByteArray::fromHex("00001000") + "mdat" + QByteArray(99, 'x'));
    result(store->importVideo(chosen()));
    QCOMPARE(failure, "请选择可播放的 MP4 或 MOV 视频");
    write("not a video");
    result(store->importVideo(chosen()));
    QCOMPARE(failure, "请选择可播放的 MP4 或 MOV 视频");
    // One second over the 180 allowed.
    writeVideo(chosen(), 181);
    result(store->importVideo(chosen()));
    QCOMPARE(failure, "请选择 3 分钟以内的视频，原视频不会被裁剪");
    // Just the two good videos from the loop remain.
    QCOMPARE(QDir(store->root()).entryList(QDir::Files).size(), 2);
  }

  void aChangedFileIsNoticed() {
    const auto media = import(png(testPhoto({30, 30})));
    const QString path = store->fileFor(media);
    verify(media);
    QCOMPARE(failure, QString());

    QTest::qWait(20);  // the disk counts the time in steps
    QFile file(path);
    QVERIFY(file.open(QFile::ReadWrite) && file.seek(100) && file.putChar('x'));
    file.close();
    verify(media);
    QCOMPARE(failure, "附件不完整，请重新选择后保存");

    // Puts a link in place of the stored file. The record gets the hash of what the link leads to,
    // so the link itself is the only thing left to object to.
    QVERIFY(QFile::remove(chosen()) && QFile::rename(path, chosen()) && QFile::link(chosen(), path));
    JournalMedia linked = media;
    linked.sha256 = QCryptographicHash::hash(content(chosen()), QCryptographicHash::Sha256).toHex();
    verify(linked);
    QCOMPARE(failure, "附件不完整，请重新选择后保存");

    // None of these is a plain file name, and the message differs from that for a damaged file.
    for (const char* name : {"..", ".", "", "a/b.png", "/etc/passwd", "a/"}) {
      linked.relativePath = name;
      verify(linked);
      QCOMPARE(failure, "附件路径无效");
    }
  }

  void aCopyOfAStoredPhotoMatchesItsRecord() {
    const auto media = import(png(testPhoto({30, 40})));
    const auto copy = [&](const JournalMedia& record) {
      return result(store->importVerifiedPhoto(store->fileFor(media), record));
    };
    const auto copied = copy(media);
    QCOMPARE(failure, QString());
    QVERIFY(copied.id != media.id);
    QCOMPARE(copied.sha256, media.sha256);

    JournalMedia other = media;
    other.width = 31;
    // Only the width is wrong here. Next the hash is wrong as well and its message wins, so the
    // content is compared before the size.
    copy(other);
    QCOMPARE(failure, "本机照片尺寸与记录不一致，无法准备迁移");
    other.sha256 = QString(64, '0');
    copy(other);
    QCOMPARE(failure, "本机照片副本不完整，无法准备迁移");
  }

  void aCancelledImportLeavesNothing() {
    write(png(testPhoto({2000, 1500})));  // takes a while
    std::stop_source stop;
    auto importing = store->importPhoto(chosen(), stop.get_token());
    stop.request_stop();
    result(std::move(importing));
    QVERIFY(!failure.isEmpty());
    QCOMPARE(QDir(store->root()).entryList(QDir::Files), QStringList());
  }

  void aFullDiskLeavesNoPartOfAFile() {
    // Written before the limit is set, because write ends the whole program if it fails.
    write(png(testPhoto({300, 300})));
    signal(SIGXFSZ, SIG_IGN);  // writing fails instead
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit full{4000, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    result(store->importPhoto(chosen()));
    setrlimit(RLIMIT_FSIZE, &usual);
    QVERIFY(!failure.isEmpty());
    QCOMPARE(QDir(store->root()).entryList(QDir::Files), QStringList());
  }

  void theFolderIsPrivateAndOnlyOldRemainsGo() {
    const auto others = QFile::ReadGroup | QFile::ExeGroup | QFile::ReadOther | QFile::ExeOther;
    const QDir folder(store->root());
    const auto age = [&](const char* name, int days) {
      // Makes an empty file that was last changed the given number of days ago.
      QFile file(folder.filePath(name));
      QVERIFY(file.open(QFile::WriteOnly) &&
              file.setFileTime(QDateTime::currentDateTime().addDays(-days), QFile::FileModificationTime));
    };
    age("old.png.part", 2);
    age("new.png.part", 0);
    age("old.png", 900);
    // Opens the folder to others on purpose, so the import has something to close again.
    QVERIFY(QFile::setPermissions(folder.path(), QFile::permissions(folder.path()) | others));
    const auto media = import(png(testPhoto({30, 30})));
    QVERIFY(!(QFileInfo(folder.path()).permissions() & others));
    QVERIFY(!(QFileInfo(store->fileFor(media)).permissions() & others));
    // Waited for, as the clearing may go on after the import. A .part file two days old goes, a
    // new one stays, and a finished photo stays at any age.
    QTRY_VERIFY(!folder.exists("old.png.part"));
    QVERIFY(folder.exists("new.png.part") && folder.exists("old.png"));
  }

  // What has its own name is whole, however the program ended.
  void aKilledImportLeavesNoBrokenPhoto() {
    write(png(testPhoto({1200, 900})));
    for (int i = 0; i < 6; ++i) {
      QProcess program;
      program.start(QCoreApplication::applicationFilePath(), {"import", app->folder.path(), chosen()});
      // The other program says when it is ready, so its start doesn't eat into the delay. The six
      // delays run from 150 to 1000 milliseconds, to hit different moments of an import.
      QVERIFY(program.waitForReadyRead());
      QTest::qWait(150 + 170 * i);
      program.kill();
      program.waitForFinished();
    }
    const QDir folder(store->root());
    // A name ending in .png.part does not match, so remains of a broken import are allowed here.
    const auto names = folder.entryList({"*.png"});
    QVERIFY(!names.isEmpty());
    for (const auto& name : names) QCOMPARE(QImage(folder.filePath(name)).size(), QSize(1200, 900));
  }

 private:
  QString chosen() const { return app->folder.filePath("chosen"); }
  static QByteArray content(const QString& path) {
    QFile file(path);
    return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
  }
  void write(const QByteArray& bytes) const {
    QFile file(chosen());
    if (!file.open(QFile::WriteOnly) || file.write(bytes) != bytes.size()) qFatal("no file");
  }

  template<class T>
  T result(Job<T> job) {
    return resultOf(std::move(job), failure);
  }
  // Takes the record by value, since a coroutine may still need it after the caller's reference is
  // gone.
  Job<bool> verified(JournalMedia media) {
    co_await store->verify(media);
    co_return true;
  }
  void verify(const JournalMedia& media) { result(verified(media)); }
  JournalMedia import(const QByteArray& bytes) {
    write(bytes);
    return result(store->importPhoto(chosen()));
  }

  // Declared before the store and so destroyed after it: the store works in the folder of this
  // app.
  std::unique_ptr<TestApp> app;
  std::unique_ptr<JournalMediaStore> store;
  QString failure;
};

// Run by the test above as another program, which imports until it is killed.
static int importForever(const QStringList& words) {
  // The words are the program, import, the folder and the photo.
  JournalMediaStore store(words[2]);
  puts("ready");
  // Output into a pipe is held back, and without this the waiting test would not hear of it.
  fflush(stdout);
  for (;;) resultOf(store.importPhoto(words[3]));
}

int main(int count, char** words) {
  QGuiApplication app(count, words);
  // Decided before QtTest sees the words, which would take import for the name of a test.
  if (app.arguments().value(1) == "import") return importForever(app.arguments());
  JournalMediaStoreTest test;
  return QTest::qExec(&test, count, words);
}
#include "journal_media_store_test.moc"
