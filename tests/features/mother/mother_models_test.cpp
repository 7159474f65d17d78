/*
 * Checks two plain models without any window or database: a care record must come out of its
 * column map as it went in, and a hospital's name and phone number, typed in freely, must become a
 * title to show and a number to dial.
 */
#include <QtTest>

#include "features/mother/models/hospital_contact.h"
#include "features/mother/models/mother_care_record.h"

class MotherModelsTest : public QObject {
  Q_OBJECT

 private slots:
  void aCareRecordIsWrittenBackAsItWasRead() {
    ColumnMap row = {{"id", 7},
                     {"record_time", "2025-03-01T08:30:00.000"},
                     {"stage", "postpartum"},
                     {"type", "blood_pressure"},
                     {"value", "120/80"},
                     {"note", {}},
                     {"created_at", "2025-03-01T00:31:00.000001Z"}};
    // Holds to the microsecond, and for the empty note as well.
    QVERIFY(MotherCareRecord::fromMap(row).toMap() == row);
    row.set("stage", {});
    row.set("type", "bloodPressure");
    const auto record = MotherCareRecord::fromMap(row);
    // A missing stage and an unknown type fall back to defaults instead of failing; only the
    // spelling with the underscore is known.
    QVERIFY(record.stage == MotherCareStage::pregnancy && record.type == MotherCareType::meal);
  }

  void theHospitalIsAddressedAndDialled() {
    QCOMPARE(HospitalContact({"  ", ""}).displayName(), "医院 / 产科");
    QCOMPARE(HospitalContact({" 市一医院 ", ""}).displayName(), "市一医院");
    // Full-width digits become ASCII ones, and brackets around an area code go without their
    // content.
    QCOMPARE(HospitalContact({"", " +86 (21) 5555-０1 "}).normalizedPhone(), "+8621555501");
    // After a country code the bracketed zero is dropped, as it is dialled only within the
    // country.
    QCOMPARE(HospitalContact({"", "+44（0）20 7188"}).normalizedPhone(), "+44207188");
    // Italian numbers keep their zero, also when dialled from abroad.
    QCOMPARE(HospitalContact({"", "+ 39 (0)6 450"}).normalizedPhone(), "+3906450");
    // Without a country code the zero is needed.
    QCOMPARE(HospitalContact({"", "(0)20 7188"}).normalizedPhone(), "0207188");
    QCOMPARE(HospitalContact({"", "0571（杭州）8888 / 6666"}).normalizedPhone(), "057188886666");
    // The number ends where an extension begins, or its digits would be dialled as part of it.
    QCOMPARE(HospitalContact({"", "020 7946 0958 extn. 3"}).normalizedPhone(), "02079460958");
    QCOMPARE(HospitalContact({"", "0571-88886666，转 3012"}).normalizedPhone(), "057188886666");
    QVERIFY(!HospitalContact({"", "ext. "}).hasPhone());
  }
};

QTEST_GUILESS_MAIN(MotherModelsTest)
#include "mother_models_test.moc"
