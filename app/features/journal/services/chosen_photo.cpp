/*
 * Decodes a photo and turns each fault into a Refused with a text for the user, so a Picture that
 * comes back has no fault.
 */
#include "features/journal/services/chosen_photo.h"

#include "features/journal/services/refused.h"

Picture readChosenPhoto(QByteArray bytes, QSize needed) {
  Picture picture = readPicture(std::move(bytes), needed);
  switch (picture.fault) {
    case PictureFault::none:
      return picture;
    case PictureFault::tooLarge:
      throw Refused{QT_TR_NOOP("这张照片超过 3200 万像素，请选择较小的副本")};
    case PictureFault::animated:
      throw Refused{QT_TR_NOOP("暂不支持动态图片，请选择静态照片")};
    case PictureFault::unreadable:
      break;
  }
  throw Refused{QT_TR_NOOP("无法读取照片，请重新选择")};
}
