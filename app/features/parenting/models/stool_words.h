#pragma once
#include "core/l10n/app_text.h"

// What a stool is described with. Records keep the Chinese words.
inline constexpr std::array stoolColors = {QT_TR_NOOP("黄色"), QT_TR_NOOP("棕色"), QT_TR_NOOP("绿色"),
                                           QT_TR_NOOP("黑色"), QT_TR_NOOP("红色"), QT_TR_NOOP("灰白色"),
                                           QT_TR_NOOP("其他")};
inline constexpr std::array stoolTextures = {QT_TR_NOOP("稀糊状"), QT_TR_NOOP("软便"), QT_TR_NOOP("成形"),
                                             QT_TR_NOOP("水样"),   QT_TR_NOOP("干硬"), QT_TR_NOOP("其他")};
inline constexpr std::array stoolAmounts = {QT_TR_NOOP("少量"), QT_TR_NOOP("中量"), QT_TR_NOOP("较多")};

// In the user's language. Words that are not ours stay as they are.
QString stoolLabel(const QString& stored);
