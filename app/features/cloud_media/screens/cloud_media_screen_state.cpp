/*
 * Words the note by the kind of the attachment at index, which must exist.
 */
#include "features/cloud_media/screens/cloud_media_screen_state.h"

QString CloudMediaScreenState::note() const {
  return media.attachments()[size_t(index)].isVideo() ? tr("播放副本 · 已移除输入元数据")
                                                      : tr("照片副本 · 已移除输入元数据");
}
