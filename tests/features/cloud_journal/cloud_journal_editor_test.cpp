// Writes into the cloud's journal as a user would, and looks at what is stored meanwhile.
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"

#include <QtTest>

#include "cloud/cloud_window.h"
#include "cloud/routes.h"
#include "cloud/test_album.h"
#include "core/runtime/app_lifecycle.h"
#include "core/theme/kindova_theme.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_journal/widgets/cloud_draft_media.h"
#include "features/cloud_uploads/providers/cloud_upload_activity.h"
#include "features/cloud_workspace/services/cloud_publication_store.h"
#include "support/test_media.h"

using namespace std::chrono_literals;

// A window with the editor and the shortcuts the tests share. It reads the store directly, so a
// test can compare what is on the page with what is kept.
struct Editor : CloudWindow {
  Editor() : baby(begin()) {}

  // A new memory takes the focus at once so that one can write, while an existing entry opens
  // without it. The second wait checks exactly this difference.
  void open(const CloudDraftStore::Opening& opening = {}) {
    openCloudEditor(page, read(cloudWorkspaceProvider), baby, opening);
    QTRY_VERIFY(says("写成长日记"));
    QTRY_VERIFY(text() && text()->hasActiveFocus() == !opening.entryId);
  }
  // Looks for a visible text area only, as hidden ones may be in the tree too. It gives null when
  // there is none, so callers need the editor to be showing.
  QQuickItem* text() const {
    return TestWindow::find(window.view.contentItem(), [](QQuickItem* item) {
      return item->inherits("QQuickTextArea") && item->isVisible();
    });
  }
  // The cast is unchecked: the editor must be the topmost route, so this cannot be used while a
  // dialog or another page lies above it.
  CloudJournalEditorScreenState& screen() const {
    return static_cast<CloudJournalEditorScreenState&>(*window.app.navigator.routes().back()->screen());
  }
  void write(const QString& words) {
    text()->forceActiveFocus();
    type(words);
  }
  CloudDraftMedia& media() const { return *screen().property("attachments").value<CloudDraftMedia*>(); }
  // Waits for the picker's page and closes it with the files as its result, so no file is picked
  // by hand. An empty id adds photos, and any other names the one to be replaced.
  void addPhotos(const QStringList& files, const QString& replaced = {}) {
    media().addPhotos(replaced);
    click("选择并准备副本");
    QTRY_VERIFY(says("选择照片"));
    window.app.navigator.routes().back()->screen()->close(files);
  }
  QStringList drafts() const {
    QStringList all;
    for (const auto& draft : store().drafts()) all += draft->journal.body;
    return all;
  }

  const QString baby;
  ViewState page;
};

class CloudJournalEditorTest : public QObject {
  Q_OBJECT

 private slots:
  void whatIsWrittenIsKeptAndPublished() {
    const Warnings warnings;
    Editor all;
    all.open();
    all.write("第一次笑出声");
    // The draft exists from the start but is still blank, because typing is saved only after a
    // pause of 400 ms on the test clock.
    QCOMPARE(all.drafts(), QStringList{""});
    all.clock.pass(400ms);
    QCOMPARE(all.drafts(), QStringList{"第一次笑出声"});

    all.write("，像小鸭子");
    // Going to the background saves at once: the clock has not moved since the last words.
    AppLifecycle::instance().setForeground(false);
    QCOMPARE(all.drafts(), QStringList{"第一次笑出声，像小鸭子"});
    AppLifecycle::instance().setForeground(true);

    all.click("保存日记");
    QTRY_VERIFY(all.says("已保存到回忆，等待云端同步。"));
    // Publishing ends the draft, so the words are not kept a second time.
    QCOMPARE(all.drafts(), QStringList());
    all.settle();
    QCOMPARE(all.service.state.entries.size(), 1u);
    QCOMPARE(all.service.state.entries.begin()->second.now().body, "第一次笑出声，像小鸭子");
    all.click("查看");
    QTRY_VERIFY(all.says("已同步到云端"));
    QCOMPARE(Warnings::all(), QStringList());
  }

  void marksWithoutAWordAreNotPublished() {
    Editor all;
    all.open();
    all.write("第一次");
    // Opens bold at the end of the text with nothing in it. The marks must not reach the published
    // body.
    all.window.press(Qt::Key_B, Qt::ControlModifier);
    all.click("保存日记");
    all.settle();
    QCOMPARE(all.service.state.entries.begin()->second.now().body, "第一次");
  }

  // Without a consent for the mother's diary, it is saved here, the message says so, and a sync
  // sends nothing.
  void theMothersDiaryIsNotPromisedToTheCloud() {
    Editor all;
    all.open();
    all.write("今天有点累");
    all.click("妈妈");
    all.click("保存日记");
    QTRY_VERIFY(all.says("已保存到回忆。妈妈日记在你授权前只留在本机。"));
    all.settle();
    QVERIFY(all.service.state.entries.empty());
  }

  void theLastWordsOutliveTheSignIn() {
    Editor all;
    all.open();
    // Keeps the workspace alive past the logout, as the provider is empty afterwards and the
    // drafts could not be read through it.
    const auto workspace = read(cloudWorkspaceProvider);
    all.write("还没有写完");
    // No time passes between typing and this, so the logout itself has to save the last words.
    holderOf(cloudAccountProvider).logout();
    QTRY_VERIFY(!read(cloudWorkspaceProvider));
    QCOMPARE(workspace->drafts().first()->journal.body, "还没有写完");
  }

  void twoWindowsOnOneDraft() {
    Editor all;
    all.open();
    all.write("这里写的");
    auto& store = all.store();
    // A copy of the draft as the editor knows it. Saving through it moves the stored draft on, and
    // the editor's own save then comes too late and must be refused.
    CloudDraft other = *store.drafts().first();
    CloudJournal content = other.journal;
    content.body = "那里写的";
    CloudDraftStore(store).saveDraft(other, content);
    all.clock.pass(400ms);
    QTRY_VERIFY(all.says("草稿已在别处更新。当前文字仍在此页，不会覆盖较新的草稿。"));
    QCOMPARE(all.drafts(), QStringList{"那里写的"});
    QCOMPARE(all.text()->property("text"), "这里写的");

    all.click("重新读取草稿");
    all.click("重新读取");
    QTRY_COMPARE(all.text()->property("text"), "那里写的");
    all.write("，接着写");
    all.clock.pass(400ms);
    // Reading the draft again also brings the editor up to its latest state, so this save is
    // accepted where the earlier one was not.
    QCOMPARE(all.drafts(), QStringList{"那里写的，接着写"});
  }

  void anotherWindowHasEndedTheDraft() {
    Editor all;
    all.open();
    all.write("第一次笑出声");
    all.clock.pass(400ms);
    auto& store = all.store();
    CloudPublicationStore(store).publishDraft(*store.drafts().first());
    all.settle();
    // The draft the editor had open was published elsewhere. A draft with the same words takes its
    // place, and typing goes on in that one.
    QTRY_COMPARE(all.drafts(), QStringList{"第一次笑出声"});  // to go on with
    all.write("，像小鸭子");
    all.clock.pass(400ms);
    QCOMPARE(all.drafts(), QStringList{"第一次笑出声，像小鸭子"});

    CloudDraftStore(store).discardDraft(*store.drafts().first());
    all.write("，在公园");
    all.clock.pass(400ms);
    all.click("重新读取草稿");
    all.click("重新读取");
    // With the draft discarded, reading again falls back to the words that were published.
    QTRY_COMPARE(all.text()->property("text"), "第一次笑出声");

    // Takes the draft away once more, right before the page is left: discarding what is already
    // gone must still close the page.
    CloudDraftStore(store).discardDraft(*store.drafts().first());
    all.window.back();
    all.click("丢弃草稿");
    QTRY_VERIFY(!all.says("写成长日记"));
  }

  // The words are now only on the page, so choosing to keep them has to write the draft anew.
  void whatAnotherWindowHasDiscardedCanBeKept() {
    Editor all;
    all.open();
    all.write("第一次笑出声");
    all.clock.pass(400ms);
    CloudDraftStore(all.store()).discardDraft(*all.store().drafts().first());
    all.window.back();
    all.click("保留草稿");
    QTRY_VERIFY(!all.says("写成长日记"));
    QCOMPARE(all.drafts(), QStringList{"第一次笑出声"});
  }

  void noWordsOfTwoWindowsGoWithTheSignIn() {
    Editor all;
    all.open();
    all.write("这里写的");
    const auto workspace = read(cloudWorkspaceProvider);
    const CloudDraft other = *workspace->drafts().first();
    CloudDraftStore(*workspace).saveDraft(other, other.journal.edit({{"body", "那里写的"}}));
    // Lets the editor run into the other window's draft first. The logout then cannot overwrite it
    // and keeps the words of both as two drafts.
    all.clock.pass(400ms);
    holderOf(cloudAccountProvider).logout();
    QTRY_COMPARE(workspace->drafts().size(), 2);
    QCOMPARE(workspace->drafts().first()->journal.body, "这里写的");
    QCOMPARE(workspace->drafts().last()->journal.body, "那里写的");
  }

  // The flag tells whether the body was changed on the other device too. Only then does the draft
  // have to become a memory of its own.
  void theEntryHasChangedMeanwhile_data() {
    QTest::addColumn<QString>("change");
    QTest::addColumn<bool>("rewritten");
    QTest::newRow("taken back") << R"({"family_id": null})" << true;
    QTest::newRow("thrown away") << R"({"deleted_at": "2025-03-01T03:30:00.000Z"})" << true;
    QTest::newRow("only taken back") << R"({"family_id": null})" << false;
  }
  void theEntryHasChangedMeanwhile() {
    QFETCH(QString, change);
    QFETCH(bool, rewritten);
    Editor all;
    all.open();
    all.write("原来的");
    all.click("保存日记");
    all.settle();
    const QString id = all.store().entries().first()->desired.id;
    // Shares the entry first, as the draft is to be based on a shared one and taking it back would
    // otherwise change nothing.
    all.service.changeEntry(id, {{"family_id", newCloudID()}});
    all.sync();
    all.open({.entryId = id});
    all.write("草稿里的");
    Json changes = parseJson(change);
    if (rewritten) changes["body"] = "手机上改的";
    all.service.changeEntry(id, changes);
    all.sync();
    all.click("保存日记");
    // Here only the readers have changed. The first save stops to show that, and the second click
    // on the same button accepts it.
    if (!rewritten) QTRY_VERIFY(all.says("家庭成员或权限已变化，请重新核对可见范围。"));
    all.click(rewritten ? "另存为新日记" : "保存日记");
    QTRY_COMPARE(all.drafts(), QStringList());
    QCOMPARE(all.store().entries().size(), rewritten ? 2 : 1);
    // Typing went to the end of the text, so an accepted draft joins both parts, while a rewritten
    // entry keeps the words from the phone.
    QCOMPARE(all.store().get(id)->desired.body, rewritten ? "手机上改的" : "原来的草稿里的");
    for (const auto& entry : all.store().entries())
      QVERIFY(!entry->desired.familyId || entry->desired.deletedAt);  // nobody else reads it any more
  }

  // The baby belongs to the sister and this account is only a caregiver, so a memory about it
  // cannot be kept for oneself. Saving it as a new one is possible only after readers were chosen.
  void whoWritesAboutARelativesBabyHasToShareIt() {
    Editor all;
    auto& state = all.service.state;
    const QString sister = accountOf(state, "sister@home.example").id;
    const CloudFamily home{newCloudID(), "姐姐家", newCloudID(), "caregiver", false};
    state.babies[home.babyId] = {
        .id = home.babyId, .ownerId = sister, .name = "小米", .gender = "boy", .version = 1};
    state.families[home.id] = {home.babyId, {sister, accountOf(state, Editor::address).id}, home.name};
    all.sync();
    CloudDraftStore drafts(all.store());
    CloudDraft draft = drafts.openDraft(home.babyId, {.family = home});
    draft = drafts.saveDraft(draft, draft.journal.edit({{"body", "原来的"}}));
    const QString id = CloudPublicationStore(all.store()).publishDraft(draft).desired.id;
    all.sync();

    all.open({.entryId = id});
    all.write("草稿里的");
    all.service.changeEntry(id, {{"family_id", {}}, {"body", "手机上改的"}});  // and taken back there
    all.sync();
    all.click("保存日记");
    QTRY_VERIFY(all.says("为家人的宝宝新建日记时，请选择全家或指定成员；发布后作者可撤回分享。"));
    all.click("仅自己");
    all.click("全家可见");
    all.click("保存可见范围");
    all.click("另存为新日记");
    QTRY_COMPARE(all.drafts(), QStringList());
    all.settle();
    QCOMPARE(state.entries.size(), 2u);
  }

  void anEditorTakesInAnotherMachinesWordsUntilSomethingIsTyped() {
    const Warnings warnings;
    Editor all;
    const CloudJournal album = writeAlbum(all.service, Editor::address, 2);
    // Moves the clock before each change, so that no two of them carry the same time.
    const auto change = [&](const char* body, const QStringList& media) {
      all.clock.pass(1s);
      all.service.changeEntry(album.id, {{"body", body}, {"media_ids", media}});
      all.sync();
    };
    change("原来的", album.mediaIds);
    all.open({.entryId = album.id});
    // Having the focus does not count as typing: the editor must still take in what comes from the
    // other machine.
    all.text()->forceActiveFocus();
    // The list of media is emptied along with the new words, so both the text and the count of
    // photos have to follow.
    change("手机上改的", {});
    QTRY_COMPARE(all.text()->property("text"), "手机上改的");
    QTRY_VERIFY(all.says("0/9 张 · 0/1 段"));
    all.write("，这里写的");
    change("手机上又改了", {});
    all.clock.pass(400ms);
    change("手机上再改一次", {});
    // From the first typed character on, the changes that arrive are held back, both before and
    // after the draft is saved.
    QCOMPARE(all.text()->property("text"), "手机上改的，这里写的");
    QCOMPARE(all.drafts(), QStringList{"手机上改的，这里写的"});
    // Five characters were added, the comma included. Without them the draft holds nothing of its
    // own, and the editor moves on to the latest words.
    for (int i = 0; i < 5; ++i) all.window.press(Qt::Key_Backspace);  // what was typed is taken back
    all.clock.pass(400ms);
    QTRY_COMPARE(all.text()->property("text"), "手机上再改一次");
    QCOMPARE(Warnings::all(), QStringList());
  }

  void theToolbarIsReachedByKeyboard() {
    const Warnings warnings;
    Editor all;
    all.open();
    all.write("鸭子");
    all.window.press(Qt::Key_Backtab);
    for (const auto key : {Qt::Key_Right, Qt::Key_Right, Qt::Key_Right, Qt::Key_Left, Qt::Key_Return})
      all.window.press(key);  // H1, H2, bold, italic, and back
    all.clock.pass(400ms);
    QVERIFY2(all.drafts().first().contains("**"), qPrintable(all.drafts().first()));
    // Using the toolbar must hand the focus back, else the next key would go to the button.
    QVERIFY(all.text()->hasActiveFocus());
    QCOMPARE(Warnings::all(), QStringList());
  }

  void theStoryGoesOnAfterAClickOnAButton() {
    Editor all;
    all.open();
    all.write("第一次");
    // Each call types one more blank, so the expected text grows by one blank from step to step.
    const auto writesOn = [&](const QString& words) {
      QTRY_VERIFY(all.text()->hasActiveFocus());
      all.type(" ");  // a button would take it for a click
      QCOMPARE(all.text()->property("text"), words);
    };
    all.click("孕期");
    writesOn("第一次 ");
    // The button for the date is labelled with the date itself, so its text is read from the
    // screen.
    all.click(all.screen().property("date").toString());
    all.click("确定");
    writesOn("第一次  ");
    all.click("返回");
    all.click("继续写");
    writesOn("第一次   ");
    all.click("仅自己");
    QTRY_VERIFY(all.says("谁可以看"));
    all.window.back();
    writesOn("第一次    ");
  }

  void thePageStaysWhereTheFirstWordsTakeThePlaceOfTheIdeas() {
    Editor all;
    all.window.view.resize(360, 480);
    KindovaTheme::instance().duration = 500;
    all.open();
    // Waits in real time, beyond the 500 ms set above, because a position taken during the opening
    // would still be moving.
    QTest::qWait(700);  // until it has come
    const auto above = [&] { return all.button("孕期")->mapToScene(QPointF()).y(); };
    const qreal before = above();
    // The second line makes the text taller while the ideas give way, in a window that is too low
    // for all of it.
    all.type("第一次笑了\n奶奶也来了");
    QTest::qWait(500);
    QVERIFY(above() > before - 50);  // it had set out for them at their old place, 100 below
  }

  void oneMoreClickOnSaveOfTheReadersPublishesNothing() {
    Editor all;
    all.open();
    all.write("写到一半");
    all.click("仅自己");
    QTRY_VERIFY(all.button("保存可见范围"));
    // The place is worked out before the first click, as the button may be on its way out when the
    // second one follows.
    const auto* const save = all.button("保存可见范围");
    const QPoint place = save->mapToScene({save->width() / 2, save->height() / 2}).toPoint();
    // Five seconds leave the closing page in view, so that the second click falls into its
    // animation.
    KindovaTheme::instance().duration = 5000;
    all.window.clickAt(place);
    QTRY_VERIFY(all.text()->hasActiveFocus());
    all.window.clickAt(place);
    KindovaTheme::instance().duration = 0;
    QCOMPARE(all.drafts(), QStringList("写到一半"));
    QVERIFY(all.text()->hasActiveFocus());  // else the next blank would press the button
  }

  void noTextIsLongerThanItMayBe() {
    Editor all;
    all.open();
    // One character fewer than the limit of 5000. Of the two typed next only the first fits, so
    // the text ends with it.
    all.write(QString("字").repeated(4999));
    all.click("当日印记");
    all.write("完了");
    all.clock.pass(400ms);
    QCOMPARE(all.drafts().first().size(), 5000);
    QVERIFY(all.drafts().first().endsWith("字完"));
  }

  void photosOfADraft() {
    Editor all;
    const CloudJournal album = writeAlbum(all.service, Editor::address, 2);
    all.sync();
    // The first request for this entry gets lost, so the page knows that there are media but not
    // of which kind, until it is refreshed.
    all.service.next("GET /v1/journal/" + album.id.toUtf8()).loseRequest();
    all.open({.entryId = album.id});
    QTRY_VERIFY(all.says("第 1 项 · 已有影像"));
    all.click("刷新上传状态");
    QTRY_VERIFY(all.says("第 1 项 · 照片") && all.says("2/9 张 · 1/1 段"));

    all.window.doubleClick("插图 2");  // which stands in the text already
    QCOMPARE(all.text()->property("text").toString().count("(media:2)"), 1);

    // Moving an attachment only changes the order, so it must not ask the service for anything.
    const size_t asked = all.service.requests.size();
    all.media().move(album.mediaIds.last(), -1);
    QTRY_VERIFY(all.says("第 2 项 · 视频") && all.says("第 3 项 · 照片"));
    QCOMPARE(all.service.requests.size(), asked);

    all.button("前移附件")->forceActiveFocus(Qt::TabFocusReason);
    all.window.press(Qt::Key_Space);
    QTRY_VERIFY(all.says("第 1 项 · 视频"));
    // In the first place nothing can be moved further forward, so the focus passes to the button
    // beside it and the keyboard stays in use.
    QTRY_COMPARE(all.window.view.activeFocusItem()->property("tooltip"), "后移附件");

    const auto writesOn = [&] { return all.text()->hasActiveFocus(); };  // else a blank moves the next photo
    all.click("后移附件");
    QTRY_VERIFY(all.says("第 2 项 · 视频") && writesOn());
    all.click("移除已有附件");
    all.click("移除副本");
    QTRY_VERIFY(all.says("1/9 张 · 1/1 段") && writesOn());
    all.click("查看第 2 项照片");
    QTRY_VERIFY(all.says("2 / 2"));
    all.window.back();
    QTRY_VERIFY(writesOn());
  }

  void onlySoManyPhotos() {
    Editor all;
    const CloudJournal album = writeAlbum(all.service, Editor::address, 8);
    all.sync();
    const QTemporaryDir folder;
    const QString photo = folder.filePath("a.png");
    testPhoto({60, 40}).save(photo);
    all.open({.entryId = album.id});
    // There are 8 photos already. Two more would make 10 and are refused together, so the one
    // picked next still fits and makes 9.
    for (const QStringList& picked : {QStringList{photo, photo}, QStringList{photo}}) {
      all.addPhotos(picked);
      QTRY_VERIFY(picked.size() > 1 ? all.says("每篇日记最多 9 张照片和 1 段视频。")
                                    : all.says("照片副本") && all.says("9/9 张 · 1/1 段"));
    }
  }

  // Who removes one would else remove another.
  void besideAReplacedPhotoTheOthersKeepTheirPictures() {
    Editor all;
    holderOf(cloudUploadActivityProvider);
    const CloudJournal album = writeAlbum(all.service, Editor::address, 2);
    all.sync();
    const QTemporaryDir folder;
    const QString photo = folder.filePath("a.png");
    testPhoto({60, 40}).save(photo);
    all.open({.entryId = album.id});
    auto* const media = &all.media();
    auto* const rows = media->rows();
    const auto row = [&](int i) { return rows->data(rows->index(i), Qt::UserRole).toMap(); };
    QTRY_COMPARE(media->attached()->all().size(), 3);
    // The second round replaces the photo that was added in the first and has not been sent yet.
    for (int time = 0; time < 2; ++time) {
      const QString replaced = row(0).value("id").toString();
      all.addPhotos({photo}, replaced);
      QTRY_VERIFY(row(0).value("id") != replaced && !media->property("adding").toBool());
      for (int i = 1; i < 3; ++i) {
        const auto shown = media->attached()->attachments().at(row(i).value("place").toUInt());
        QCOMPARE(shown.id, row(i).value("id").toString());
      }
    }
    all.sync();
    QTRY_COMPARE(rows->count(), 3);  // what was replaced before it was sent has gone
    all.write("!");
    all.clock.pass(400ms);
    QTest::qWait(50);
    QCOMPARE(media->attached()->errorText(), "");
    // Of the two photos and the video only two are still attached, as the first photo was
    // replaced.
    QCOMPARE(media->attached()->all().size(), 2);
  }

  void leaving_data() {
    QTest::addColumn<QString>("answer");
    QTest::addColumn<QStringList>("drafts");
    QTest::newRow("kept") << "保留草稿" << QStringList{"一句话"};
    QTest::newRow("discarded") << "丢弃草稿" << QStringList();
  }
  // Both answers close the page; they differ in whether the draft is still in the store
  // afterwards.
  void leaving() {
    QFETCH(QString, answer);
    QFETCH(QStringList, drafts);
    Editor all;
    all.open();
    all.write("一句话");
    all.window.back();
    all.click(answer);
    QTRY_COMPARE(all.drafts(), drafts);
    QTRY_VERIFY(!all.says("写成长日记"));
  }
};

QTEST_MAIN(CloudJournalEditorTest)
#include "cloud_journal_editor_test.moc"
