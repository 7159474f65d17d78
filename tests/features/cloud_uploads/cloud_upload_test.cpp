#include <sys/stat.h>

#include <QtTest>

#include "cloud/uploading_device.h"
#include "features/cloud_uploads/services/cloud_upload_cleaning.h"

using namespace std::chrono_literals;

class CloudUploadTest : public QObject {
  Q_OBJECT

 private slots:
  void aPhotoGoesToTheCloud() {
    UploadingDevice device;
    const auto photo = device.photo(1, 3);
    const QString id = device.add(photo, device.draft());
    struct stat file{};
    QCOMPARE(stat(QFile::encodeName(device.files().value(0)), &file), 0);
    QCOMPARE(file.st_nlink, 2U);  // no copy

    QCOMPARE(device.finish({id}).join(" "), "");
    QCOMPARE(device.task(id).phase, "ready");
    QCOMPARE(device.task(id).receivedBytes, photo.byteSize);
    QCOMPARE(device.service.state.media.at(id).attachment->variants[0].checksum, photo.sha256);
  }
};

QTEST_MAIN(CloudUploadTest)
#include "cloud_upload_test.moc"
