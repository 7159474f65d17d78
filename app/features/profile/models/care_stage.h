#pragma once
#include "core/l10n/enum_words.h"

// Where the family stands. Until it is chosen there is no stage.
enum class CareStage { pregnancy, parenting };
template<>
inline constexpr auto wordsOf<CareStage> =
    std::to_array<EnumWords>({{"pregnancy", QT_TR_NOOP("孕期")}, {"parenting", QT_TR_NOOP("育儿")}});

inline QString careStageLabel(CareStage stage) { return label(stage); }
