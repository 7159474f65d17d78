#pragma once
#include <algorithm>
#include <array>
#include <optional>

#include "core/l10n/app_text.h"

// How a member of an enumeration is written in files, and what it is called on the screen. One table says
// both, in the order of the members:
//
//   enum class DiaperType { pee, poop, both };
//   template<>
//   inline constexpr auto wordsOf<DiaperType> = std::to_array<EnumWords>({{"pee", QT_TR_NOOP("小便")}, …});
struct EnumWords {
  const char* stored;
  const char* label = "";
};
template<class E>
inline constexpr std::array<EnumWords, 0> wordsOf;

template<class E>
QString storedText(E member) {
  return wordsOf<E>.at(size_t(member)).stored;
}

template<class E>
QString label(E member) {
  return AppText::translate(wordsOf<E>.at(size_t(member)).label);
}

template<class E>
std::optional<E> fromStored(const QString& text) {
  const auto found = std::ranges::find(wordsOf<E>, text, &EnumWords::stored);
  if (found == wordsOf<E>.end()) return {};
  return E(found - wordsOf<E>.begin());
}

// What a list in the order of the members has for this one. A list that lacks one does not compile.
template<class E, class T, size_t n>
constexpr const T& entryFor(E member, const T (&list)[n]) {
  static_assert(n == wordsOf<E>.size(), "each member of the enumeration needs an entry");
  return list[size_t(member)];
}

// What an unknown text, or none, is read as. An enumeration may name another member than its first.
template<class E>
inline constexpr E defaultOf = E{};

template<class E>
E fromStoredOrDefault(const std::optional<QString>& text) {
  return fromStored<E>(text.value_or(QString())).value_or(defaultOf<E>);
}
