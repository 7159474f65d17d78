#pragma once
#include <QAnyStringView>
#include <QString>
#include <nlohmann/json.hpp>
#include <optional>

// JSON whose members keep their order, and in which 5 and 5.0 stay two things.
//
//   const Json mode = {{"version", 1}, {"mode", "local"}, {"baby", name}};   a QString is a text
//   mode.at("baby").get<QString>()       JsonError when there is none, or when it is no text
//   writeJson(parseJson(text)) == text
//   const Json person = {{"phone", phone}};              null when `phone` is an optional without a value
//
// Read members with at(), value() or find(): operator[] of a const object does not look whether there is one.
// Whoever wants whole numbers only asks is_number_integer() first: get<int>() cuts 5.5 to 5.
using Json = nlohmann::ordered_json;
using JsonError = Json::exception;  // its text may quote what was read: never log it

// Fails with JsonError.
Json parseJson(QAnyStringView text);

// Without spaces.
QString writeJson(const Json& json);

// The shortest text that reads back as the same number, never with an exponent: "0.1", "3.0", "10000000.0".
QString numberText(double number);

// Like QString::fromUtf8(), which drops a first U+FEFF. Nobody sees it, but it comes with pasted texts.
QString textFromUtf8(QByteArrayView bytes);

template<class Text>
struct JsonText {
  static void to_json(Json& json, const Text& text) { json = text.toStdString(); }
  static void from_json(const Json& json, Text& text) {
    text = Text::fromStdString(json.get_ref<const std::string&>());
  }
};
template<>
struct nlohmann::adl_serializer<QString> : JsonText<QString> {
  static void from_json(const Json& json, QString& text) {
    text = textFromUtf8(json.get_ref<const std::string&>());
  }
};
template<>
struct nlohmann::adl_serializer<QByteArray> : JsonText<QByteArray> {};
template<class T>
struct nlohmann::adl_serializer<std::optional<T>> {
  static void to_json(Json& json, const std::optional<T>& value) { json = value ? Json(*value) : Json(); }
};
