#pragma once

// What the build was told of the cloud (CMakeLists.txt); usually nothing.
struct CloudBuild {
  static const char* const givenOrigin;
  static const char* const certificate;  // the file of one more certificate to trust
};
