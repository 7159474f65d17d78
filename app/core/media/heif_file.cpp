/*
 * Decodes the main picture of a HEIC or AVIF file with libheif, which is looked up only when it is
 * needed. isHeifFile decides by the brand at the start of the file, and readHeifFile then goes
 * from context to handle to decoded pixels, with a fault returned at the first step that fails.
 * The result is a QImage with its own memory, its colour profile set and any turn that only Exif
 * asks for applied.
 */
#include "core/media/heif_file.h"

#include <libheif/heif.h>

#include <QColorSpace>
#include <QtEndian>

#include "core/media/exif_turn.h"
#include "core/media/from_library.h"

#define HEIF(name) FROM_LIBRARY("heif", 1, name)

// Frees an object of the library with the function given beside it, on every way out.
template<class T>
using Held = std::unique_ptr<T, void (*)(T*)>;

static const QByteArrayList still{"heic", "heix", "heim", "heis", "mif1", "avif", "miaf"};
static const QByteArrayList moving{"hevc", "hevx", "hevm", "hevs", "msf1", "avis"};

bool isHeifFile(const QByteArray& bytes) {
  // Bytes 4 to 7 say "ftyp" and the next four are the brand. A shorter file gives shorter pieces,
  // which match nothing.
  const auto brand = bytes.mid(8, 4);
  return bytes.mid(4, 4) == "ftyp" && (still.contains(brand) || moving.contains(brand));
}

static void setProfile(QImage& image, const heif_image_handle* handle) {
  QByteArray profile(qsizetype(HEIF(heif_image_handle_get_raw_color_profile_size)(handle)), 0);
  // Without a profile the image keeps no colour space.
  if (profile.isEmpty()) return;
  HEIF(heif_image_handle_get_raw_color_profile)(handle, profile.data());
  image.setColorSpace(QColorSpace::fromIccProfile(profile));
}

// The library turns a photo as the format itself says. Some phones leave that out, and have it in Exif alone.
// In an AVIF nobody looks there.
static QImageIOHandler::Transformations turnLeftOut(const QByteArray& file, const heif_image_handle* handle) {
  // With its length before it: the name alone may turn up by chance among the pixels.
  const auto has = [&](const char* turn) { return file.contains(QByteArray::fromHex("00000009") + turn); };
  heif_item_id id = 0;
  // Exif is used only when the file has no turn of its own, or the photo would be turned twice.
  // The call returns how many ids it wrote, here at most 1.
  if (file.mid(8, 4) == "avif" || has("irot") || has("imir") ||
      HEIF(heif_image_handle_get_list_of_metadata_block_IDs)(handle, "Exif", &id, 1) != 1)
    return {};
  QByteArray exif(qsizetype(HEIF(heif_image_handle_get_metadata_size)(handle, id)), 0);
  if (exif.size() < 4 || HEIF(heif_image_handle_get_metadata)(handle, id, exif.data()).code) return {};
  // The block begins with a big-endian offset, counted from behind its own 4 bytes. An offset of 6
  // gives 10 and so skips "Exif" and two zeros. One beyond the end leaves empty data and no turn.
  const qsizetype before = 4 + qsizetype(qFromBigEndian<quint32>(exif.data()));
  return turnInExif(exif.mid(before));
}

Picture readHeifFile(const QByteArray& bytes) {
  if (moving.contains(bytes.mid(8, 4))) return {{}, PictureFault::animated};
  const Picture unreadable{{}, PictureFault::unreadable};
  // Null when the library is not there, so this has to be asked before the first call through it.
  if (!HEIF(heif_context_alloc)) return unreadable;

  // The context reads from `bytes` without a copy, so these must stay unchanged until it is freed.
  // Declared first, it is freed after the handle and the pixels.
  const Held<heif_context> file(HEIF(heif_context_alloc)(), HEIF(heif_context_free));
  heif_image_handle* handle = nullptr;
  if (HEIF(heif_context_read_from_memory_without_copy)(file.get(), bytes.data(), size_t(bytes.size()),
                                                       nullptr)
          .code ||
      HEIF(heif_context_get_primary_image_handle)(file.get(), &handle).code)
    return unreadable;
  const Held<heif_image_handle> found(handle,
                                      [](heif_image_handle* held) { HEIF(heif_image_handle_release)(held); });
  const int width = HEIF(heif_image_handle_get_width)(handle),
            height = HEIF(heif_image_handle_get_height)(handle);
  // Asked before decoding, which is what takes the memory. The product is made in 64 bits; 8000 ×
  // 4000 is exactly the limit and still passes.
  if (qint64(width) * height > Picture::mostPixels) return {{}, PictureFault::tooLarge};

  heif_image* decoded = nullptr;  // turned as the file asks
  if (HEIF(heif_decode_image)(handle, &decoded, heif_colorspace_RGB, heif_chroma_interleaved_RGBA, nullptr)
          .code)
    return unreadable;
  const Held<heif_image> pixels(decoded, [](heif_image* held) { HEIF(heif_image_release)(held); });
  int stride = 0;
  const uint8_t* plane = HEIF(heif_image_get_plane_readonly)(decoded, heif_channel_interleaved, &stride);
  const bool seeThrough = HEIF(heif_image_handle_has_alpha_channel)(handle);
  // This QImage only borrows the plane, which is released with `pixels` on return; copy() gives it
  // memory of its own.
  QImage image = QImage(plane, HEIF(heif_image_get_width)(decoded, heif_channel_interleaved),
                        HEIF(heif_image_get_height)(decoded, heif_channel_interleaved), stride,
                        seeThrough ? QImage::Format_RGBA8888 : QImage::Format_RGBX8888)
                     .copy();
  // Before turning, since turned() carries the colour space over.
  setProfile(image, handle);
  return {turned(std::move(image), turnLeftOut(bytes, handle))};
}
