#include <QtTest>

#include "features/profile/models/baby_profile.h"
#include "features/profile/models/care_stage.h"

class ModelsTest : public QObject {
  Q_OBJECT

 private slots:
  void storedWordsAreReadToTheLetter() {
    QVERIFY(fromStored<CareStage>("parenting") == CareStage::parenting);
    QCOMPARE(storedText(CareStage::pregnancy), "pregnancy");
    for (const char* text : {"", "Parenting", "parenting "}) QVERIFY(!fromStored<CareStage>(text));
    QCOMPARE(careStageLabel(CareStage::parenting), "育儿");
  }

  void aBabyWithoutNameIsStillAddressed() {
    QCOMPARE(BabyProfile().displayName(), "宝宝");
    QCOMPARE(BabyProfile{"  "}.displayName(), "宝宝");
    QCOMPARE(BabyProfile{" 岚岚 "}.displayName(), "岚岚");
  }

  void whatStandsInForANameIsNoneInAnyLanguage() {
    // The language belongs to the whole process, and a failed check returns early, so the guard is
    // what sets simplified Chinese again on each way out.
    const auto normal = qScopeGuard([] { AppText::setLanguage(AppLanguage::simplified); });
    for (const auto language : {AppLanguage::simplified, AppLanguage::traditional, AppLanguage::english}) {
      AppText::setLanguage(language);
      QVERIFY(!BabyProfile::isName(BabyProfile().displayName()));
    }
    QVERIFY(BabyProfile::isName("岚岚"));
  }
};

QTEST_GUILESS_MAIN(ModelsTest)
#include "models_test.moc"
