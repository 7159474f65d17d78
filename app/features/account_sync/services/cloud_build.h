#pragma once
#include <QUrl>
#include <optional>

// What the build was told of the cloud (CMakeLists.txt); usually nothing.
struct CloudBuild {
  static std::optional<QUrl> origin();  // https, without a path
  static const char* const givenOrigin;
  static const char* const certificate;  // the file of one more certificate to trust
};
