/*
 * Pages through the media of one entry and keeps, for each page, its versions and the one chosen.
 * What is seen follows from the current index and that page's choice.
 */
#include "features/journal/screens/journal_media_screen_state.h"

// An index out of range goes to the nearest page: with three media, 7 becomes 2 and -1 becomes 0.
JournalMediaScreenState::JournalMediaScreenState(const QList<JournalMedia>& media, int initialIndex)
    : index(std::clamp(initialIndex, 0, int(media.size()) - 1)) {
  for (const auto& attachment : media) pages.push_back({attachment.photoVersions()});
}

void JournalMediaScreenState::choose(int version) {
  pages[index].chosen = version;
  emit changed();
}

JournalAttachment JournalMediaScreenState::shown(int page) const {
  return JournalAttachment(pages[page].versions[pages[page].chosen]);
}

QVariantList JournalMediaScreenState::versions() const {
  const int last = int(pages[index].versions.size()) - 1;
  QVariantList options;
  // One version gives no options, as there is nothing to choose. With three, 0 is the current
  // photo, 1 an earlier edit and 2 the first copy.
  for (int i = 0; i <= last && last > 0; ++i)
    options += QVariantMap{{"value", i},
                           {"label", i == 0      ? tr("当前照片")
                                     : i == last ? tr("最初副本")
                                                 : AppText::translate("前 {0} 次编辑", {i})}};
  return options;
}

QString JournalMediaScreenState::note() const {
  const JournalMedia media = pages[index].versions[pages[index].chosen];
  // A video is named as such before the source is looked at; only other media are told apart by
  // having one.
  const QString origin = media.kind == JournalMediaKind::video ? tr("本机视频 · 可能含定位元数据")
                         : media.source                        ? tr("本机编辑副本")
                                                               : tr("照片副本 · 已移除元数据");
  return QString("%1 / %2 · ").arg(index + 1).arg(pages.size()) + origin;
}
