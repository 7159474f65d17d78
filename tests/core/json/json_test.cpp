/*
 * Checks that JSON text survives reading and writing unchanged, that Qt strings and lists convert,
 * that unreadable input of different sorts ends in one type of error, and that broken characters
 * are tolerated. The tests with a `_data` twin run once for each row it adds.
 */
#include "core/json/json.h"

#include <QtTest>
#include <limits>

class JsonTest : public QObject {
  Q_OBJECT

 private slots:
  void whatIsReadIsWrittenBack_data() {
    QTest::addColumn<QString>("text");
    // The members are deliberately not in alphabetical order, which would show if writing sorted
    // them. 1.0 must not shrink to 1.
    const char* const texts[] = {
        R"({"z":1,"a":1.0,"m":[0.1,-2.5,10000000000000000.0,123456789012345680.0],"n":null,"t":true})",
        "\"岚栖 👶 \\\"\\\\\\n\\u001f/\"",
        "9223372036854775807",
        "[]",
    };
    for (const auto* text : texts) QTest::newRow(text) << QString::fromUtf8(text);
    // Each repeated item ends in a comma, so the empty object is there to finish the list
    // properly.
    QTest::newRow("long list") << '[' + QString(R"({"a":{"b":1}},)").repeated(20000) + "{}]";
  }
  void whatIsReadIsWrittenBack() {
    QFETCH(QString, text);
    QCOMPARE(writeJson(parseJson(text)), text);
    QCOMPARE(writeJson(parseJson(text.toUtf8())), text);
  }

  void qtTextsAreTexts() {
    const Json json = {{"name", QString("岚")}, {"hash", QByteArray("ab")}, {"tags", QStringList{"a", "b"}}};
    QCOMPARE(writeJson(json), R"({"name":"岚","hash":"ab","tags":["a","b"]})");
    QCOMPARE(json.at("name").get<QString>(), "岚");
    QCOMPARE(json.at("tags").get<QStringList>(), (QStringList{"a", "b"}));
    QVERIFY_THROWS_EXCEPTION(JsonError, json.at("tags").get<QString>());
    QVERIFY_THROWS_EXCEPTION(JsonError, json.at("other"));
    const std::optional<QString> none, some = "12";
    // An empty optional is written as null; its member isn't dropped.
    QCOMPARE(writeJson({{"fax", none}, {"phone", some}}), R"({"fax":null,"phone":"12"})");
  }

  void whatIsNotJsonFailsWithOneError_data() {
    QTest::addColumn<QString>("text");
    for (const char* text : {"", "{", "{\"a\":1,}", "1 2", "nan", "\"\\ud8\"", "1e999"})
      QTest::newRow(text) << QString(text);
    // A reader that calls itself for each bracket could run out of stack here.
    QTest::newRow("deep") << QString(1000000, '[');
    // Correctly closed, yet refused for its depth alone.
    QTest::newRow("deep and whole") << QString(1000, '[') + QString(1000, ']');
    QString members;  // it would take minutes to read them
    for (int i = 0; i < 300000; ++i) members += QString(R"("%1":0,)").arg(i);
    QTest::newRow("endless members") << '{' + members + R"("a":0})";
  }
  void whatIsNotJsonFailsWithOneError() {
    QFETCH(QString, text);
    QVERIFY_THROWS_EXCEPTION(JsonError, parseJson(text));
  }

  void halfCharactersAndBrokenBytesDoNoHarm() {
    // The raw string hands the escapes to the parser untouched. A proper pair becomes one
    // character, an escaped backslash leaves plain letters behind it, and each lone half becomes
    // U+FFFD. The last two halves stand in the wrong order and so give two.
    QCOMPARE(parseJson(R"("\ud83d\udc76 \\ud83d \ud83d \udc76\ud83d")").get<QString>(),
             QString::fromUtf8("👶 \\ud83d \ufffd \ufffd\ufffd"));
    QCOMPARE(parseJson(QByteArray("\"a\xff\xe5\"")).get<QString>().at(0), 'a');
    // These two calls only have to return: an exception would fail the test.
    writeJson(QString("a") + QChar(0xd83d));
    writeJson(std::string("a\xff"));
  }

  void numbersKeepTheirKindAndTheirDigits() {
    QVERIFY(parseJson("5").is_number_integer() && parseJson("5.0").is_number_float());
    // One more than the largest signed 64-bit number.
    QVERIFY(parseJson("9223372036854775808").is_number_float());  // never a negative whole number
    for (double number : {5e-324, std::numeric_limits<double>::max(), 0.1 + 0.2, 1e23, -0.0})
      QCOMPARE(parseJson(numberText(number)).get<double>(), number);
    // A floating-point number keeps its ".0" even when whole, and infinity, which JSON can't
    // express, becomes null.
    QCOMPARE(writeJson({1e16, std::numeric_limits<double>::infinity()}), "[10000000000000000.0,null]");
  }
};

QTEST_GUILESS_MAIN(JsonTest)
#include "json_test.moc"
