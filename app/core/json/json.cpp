#include "core/json/json.h"

#include <charconv>
#include <cmath>

// Deeper texts would exhaust the stack when they are copied or written.
constexpr size_t deepest = 500;

// Members are looked for one by one: an object of hundreds of thousands would take minutes.
constexpr int mostMembers = 10'000;

// The library's own reader, with our limits. (With its callback it goes through the whole list again after
// each object.)
class Reader : public nlohmann::detail::json_sax_dom_parser<Json> {
  using Base = nlohmann::detail::json_sax_dom_parser<Json>;

 public:
  using Base::Base;

  bool start_object(size_t size) {
    enter();
    return Base::start_object(size);
  }
  bool key(std::string& name) {
    require(++members.back() <= mostMembers, "too many members");
    return Base::key(name);
  }
  bool end_object() {
    members.pop_back();
    return Base::end_object();
  }
  bool start_array(size_t size) {
    enter();
    return Base::start_array(size);
  }
  bool end_array() {
    members.pop_back();
    return Base::end_array();
  }
  bool number_unsigned(quint64 number) {
    return std::in_range<qint64>(number) ? Base::number_unsigned(number) : Base::number_float(number, {});
  }

 private:
  static void require(bool holds, const char* why) {
    if (!holds) throw Json::parse_error::create(101, size_t(0), why, nullptr);
  }
  void enter() {
    members.push_back(0);
    require(members.size() <= deepest, "nested too deeply");
  }

  std::vector<int> members;  // of each object that is open
};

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
  Json json;
  Reader reader(json);
  Json::sax_parse(withoutHalfCharacters(text.toString().toStdString()), &reader);
  return json;
}

QString textFromUtf8(QByteArrayView bytes) {
  const QString text = QString::fromUtf8(bytes);
  return bytes.startsWith("\xef\xbb\xbf") ? QChar(QChar::ByteOrderMark) + text : text;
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
