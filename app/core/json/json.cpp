#include "core/json/json.h"

#include <charconv>
#include <cmath>

// Deeper texts would exhaust the stack when they are copied or written.
constexpr int deepest = 500;

// The UTF-16 unit that is written as \uXXXX at this place, else 0.
static unsigned escapedUnit(const std::string& text, size_t at) {
  unsigned unit = 0;
  if (text.compare(at, 2, "\\u") != 0 || text.size() < at + 6) return 0;
  const char* const digits = text.data() + at + 2;
  return std::from_chars(digits, digits + 4, unit, 16).ptr == digits + 4 ? unit : 0;
}

// Other programs write half an emoji as "\ud83d", which the parser refuses.
static std::string withoutHalfCharacters(std::string text) {
  for (size_t at = text.find('\\'); at < text.size(); at = text.find('\\', at)) {
    const unsigned kind = escapedUnit(text, at) & 0xfc00;
    if (kind == 0xd800 && (escapedUnit(text, at + 6) & 0xfc00) == 0xdc00) {
      at += 12;
    } else {
      if (kind == 0xd800 || kind == 0xdc00) text.replace(at, 6, "\\ufffd");
      at += 2;
    }
  }
  return text;
}

Json parseJson(QAnyStringView text) {
  const auto check = [](int depth, Json::parse_event_t, Json& value) {
    if (depth > deepest) throw Json::parse_error::create(101, std::size_t(0), "nested too deeply", nullptr);
    if (value.is_number_unsigned() && value.get<qint64>() < 0) value = value.get<double>();  // beyond qint64
    return true;
  };
  return Json::parse(withoutHalfCharacters(text.toString().toStdString()), check);
}

static std::string plainText(const Json& value) {
  return value.dump(-1, ' ', false, Json::error_handler_t::replace);
}

static void write(const Json& json, std::string& text) {
  if (json.is_number_float() && std::isfinite(json.get<double>())) {
    text += numberText(json.get<double>()).toStdString();
  } else if (json.is_structured()) {
    text += json.is_object() ? '{' : '[';
    const size_t start = text.size();
    for (const auto& member : json.items()) {
      if (text.size() > start) text += ',';
      if (json.is_object()) text += plainText(member.key()) + ':';
      write(member.value(), text);
    }
    text += json.is_object() ? '}' : ']';
  } else {
    text += plainText(json);
  }
}

QString writeJson(const Json& json) {
  std::string text;
  write(json, text);
  return QString::fromStdString(text);
}

QString numberText(double number) {
  std::array<char, 400> digits;  // the longest have 326
  const auto end = std::to_chars(digits.begin(), digits.end(), number, std::chars_format::fixed).ptr;
  const auto text = QString::fromLatin1(digits.data(), end - digits.begin());
  return text.contains('.') || !std::isfinite(number) ? text : text + ".0";
}
