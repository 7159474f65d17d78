// Edits a photo as a user would, and looks at what is saved.
#include <QtTest>

#include "features/journal/providers/journal_provider.h"
#include "features/journal/screens/journal_editor_screen_state.h"
#include "features/journal/screens/journal_photo_editor_screen_state.h"
#include "support/job_result.h"
#include "support/test_window.h"

// Blocks of many colours, so that every place looks different.
static QImage colourfulPhoto(QSize size) {
  QImage photo(size, QImage::Format_RGB32);
  // Red grows from left to right and green from top to bottom, each from 60 to almost 210. Blue
  // jumps between 0 and 90 every 50 pixels.
  for (int y = 0; y < size.height(); ++y)
    for (int x = 0; x < size.width(); ++x)
      photo.setPixel(x, y, qRgb(60 + 150 * x / size.width(), 60 + 150 * y / size.height(), x / 50 % 2 * 90));
  return photo;
}

// The editor in a window, above another page.
struct Editor : TestWindow {
  explicit Editor(QSize size = {800, 600}, QSize window = {900, 700})
      : TestWindow("FocusScope { property var screen }", window),
        repository(read(journalRepositoryProvider)) {
    const QString path = app.folder.filePath("photo.png");
    colourfulPhoto(size).save(path);
    draft = repository->createDraft().edit({.media = QList{resultOf(repository->media().importPhoto(path))}});
    repository->saveDraft(draft);
    open();
  }
  // May be called again once the screen was left. The pointer is taken before the state is handed
  // to the navigator and is good only as long as the screen is open. The job in closed ends with
  // what the screen gives back.
  void open() {
    auto state = std::make_unique<JournalPhotoEditorScreenState>(draft, draft.media.first());
    screen = state.get();
    closed = app.navigator.push(std::move(state));
    if (!QTest::qWaitFor([&] { return get("loaded").toBool(); })) qFatal("photo not read");
    view.grabWindow();  // all has its place
  }

  QVariant get(const char* property) const { return screen->property(property); }
  // Finds a button by its tooltip, or null if none is shown, which lets a test wait for one to
  // appear.
  QQuickItem* tool(const QString& tooltip) {
    return find(view.contentItem(), [&](QQuickItem* item) {
      return item->inherits("QQuickAbstractButton") && item->property("tooltip") == tooltip;
    });
  }
  // Clicks with the mouse in the middle of the button, which must be there.
  void use(const QString& tooltip) {
    auto* const button = tool(tooltip);
    clickAt(button->mapToScene({button->width() / 2, button->height() / 2}).toPoint());
  }
  QQuickItem* named(const QString& name) {
    return find(view.contentItem(), [&](QQuickItem* item) { return item->objectName() == name; });
  }
  // From one place on the photo to another, from 0 to 1 in each direction.
  void drag(QPointF from, QPointF to) {
    auto* const canvas = named("photo-editor-canvas");
    const auto place = [&](const QPointF& at) {
      return canvas->mapToScene({at.x() * canvas->width(), at.y() * canvas->height()}).toPoint();
    };
    QTest::mousePress(&view, Qt::LeftButton, {}, place(from));
    // A stop halfway, so that the canvas sees a movement and not just a jump to the end.
    QTest::mouseMove(&view, place((from + to) / 2));
    QTest::mouseMove(&view, place(to));
    QTest::mouseRelease(&view, Qt::LeftButton, {}, place(to));
  }
  // Takes back everything and tells how many steps that took, which is how the tests count what a
  // gesture has recorded.
  int undoAll() {
    int steps = 0;
    for (; get("canUndo").toBool(); ++steps) press(Qt::Key_Z, Qt::ControlModifier);
    return steps;
  }

  std::shared_ptr<JournalRepository> repository;
  JournalEntry draft;
  JournalPhotoEditorScreenState* screen;
  Job<QVariant> closed;
};

// Rectangles are given as left, top, width and height, but compared by their four edges. A
// mismatch is printed, since QVERIFY alone would not show the numbers.
static bool isNear(const QRectF& area, const QRectF& expected, double distance = 1e-9) {
  const auto near = [&](double a, double b) { return std::abs(a - b) <= distance; };
  const bool holds = near(area.left(), expected.left()) && near(area.top(), expected.top()) &&
                     near(area.right(), expected.right()) && near(area.bottom(), expected.bottom());
  if (!holds) qDebug() << area << "is not" << expected;
  return holds;
}

class PhotoEditorScreenTest : public QObject {
  Q_OBJECT

  const Warnings warnings;

 private slots:
  // Runs after each test, so a warning from QML fails the test that caused it.
  void cleanup() { QCOMPARE(Warnings::all(), QStringList()); }

  void whatIsSeenIsSaved() {
    Editor editor;
    editor.use("顺时针旋转");
    editor.drag({0.9, 0.8}, {0.2, 0.1});
    // Dragged from the lower right to the upper left, the crop still has a positive size. The
    // tolerance is there because the mouse stands on whole pixels.
    QVERIFY(isNear(editor.get("crop").toRectF(), {0.2, 0.1, 0.7, 0.7}, 0.005));
    editor.use("遮挡");
    editor.drag({0.5, 0.5}, {1.3, 0.7});  // beyond its edge
    editor.screen->choose(JournalPhotoEditorScreenState::Adjust);
    editor.screen->pull(0, 0.4);
    editor.screen->letGo();
    QTest::qWait(50);
    auto* const canvas = editor.named("photo-editor-canvas");
    const QRect place = canvas->mapRectToScene(canvas->boundingRect()).toAlignedRect();
    // The picture as the user sees it just before saving, with turn, crop, mask and adjustment in
    // place.
    const QImage seen = editor.view.grabWindow().copy(place);

    editor.use("保存照片副本");
    QVERIFY(QTest::qWaitFor([&] { return editor.closed.done(); }));
    const auto draft = *editor.repository->drafts().entries.first();
    // What the screen hands back must be the very draft that was stored.
    QCOMPARE(resultOf(std::move(editor.closed)).value<JournalEntry>().snapshotText(), draft.snapshotText());
    const QImage saved = QImage(editor.repository->media().fileFor(draft.media.first())).scaled(seen.size());
    int different = 0;
    for (int y = 0; y < seen.height(); ++y)
      for (int x = 0; x < seen.width(); ++x) {
        const QColor a = seen.pixelColor(x, y), b = saved.pixelColor(x, y);
        // Scaling makes small differences, so a pixel counts only if red and green together are
        // off by more than 12. Blue, with its hard edges, is not compared. Up to a fiftieth of the
        // pixels may differ.
        different += std::abs(a.red() - b.red()) + std::abs(a.green() - b.green()) > 12;
      }
    QVERIFY2(different < seen.width() * seen.height() / 50, qPrintable(QString::number(different)));
    // The mask was dragged past the right edge and must end there. It covers heights 0.5 to 0.7
    // from the middle on, so this place lies in it.
    QCOMPARE(saved.pixelColor(int(saved.width() * 0.9), int(saved.height() * 0.6)).rgb(),
             PhotoEditRecipe::maskColor);
  }

  void aGestureIsOneStep() {
    Editor editor;
    editor.drag({0.1, 0.1}, {0.8, 0.9});
    editor.drag({0.5, 0.5}, {0.505, 0.9});  // too narrow
    // The second drag is only 0.005 wide and leaves no step, not even an empty one.
    QCOMPARE(editor.undoAll(), 1);
    QVERIFY(!editor.get("edited").toBool());

    editor.named("photo-裁剪宽度")->forceActiveFocus(Qt::TabFocusReason);
    // A held key sends pairs of press and release that are marked as repeats. Only the first press
    // and the last release are real, so the twenty pairs are one gesture and must become one step.
    for (int i = 0; i < 20; ++i) {  // a key that is held
      QKeyEvent press(QEvent::KeyPress, Qt::Key_Left, {}, {}, i > 0),
          lift(QEvent::KeyRelease, Qt::Key_Left, {}, {}, i < 19);
      QCoreApplication::sendEvent(&editor.view, &press);
      QCoreApplication::sendEvent(&editor.view, &lift);
    }
    // Twenty steps of 0.01 each take the width from 1 to 0.8.
    QVERIFY(isNear(editor.get("crop").toRectF(), {0, 0, 0.8, 1}));
    QCOMPARE(editor.undoAll(), 1);
    editor.press(Qt::Key_Z, Qt::ControlModifier | Qt::ShiftModifier);
    QVERIFY(editor.get("edited").toBool() && !editor.get("canRedo").toBool());

    // One turn more than the history holds: 40 steps can be taken back, the forty-first cannot.
    for (int i = 0; i < 41; ++i) editor.use("顺时针旋转");
    QCOMPARE(editor.undoAll(), 40);
  }

  void areasStayWithinThePhoto() {
    Editor editor;
    auto& screen = *editor.screen;
    const auto crop = [&] { return editor.get("crop").toRectF(); };
    screen.cropTo(1);
    // A square in 800 by 600 has 600 / 800 = 0.75 of the width, and the rest is shared out as
    // 0.125 on each side. After the turn the same holds for the height.
    QVERIFY(isNear(crop(), {0.125, 0, 0.75, 1}));
    screen.turn();
    screen.cropTo(1);
    QVERIFY(isNear(crop(), {0, 0.125, 1, 0.75}));
    screen.reset();
    // Lever 0 sets the width and lever 2 the left edge. With a width of 0.6 the edge cannot go
    // beyond 0.4, so 0.9 is held there. Pulling the width to 1 then pushes the edge back to 0.
    screen.pull(0, 0.6);
    screen.pull(2, 0.9);
    QVERIFY(isNear(crop(), {0.4, 0, 0.6, 1}));
    screen.pull(0, 1);
    QVERIFY(isNear(crop(), {0, 0, 1, 1}));

    editor.use("遮挡");
    for (int i = 0; i < 10; ++i) screen.addMask();
    // With eight masks there is no room for another: the drag adds none and leaves the last one
    // where it was put.
    editor.drag({0.1, 0.1}, {0.9, 0.9});
    QCOMPARE(editor.get("maskCount"), 8);
    QCOMPARE(editor.get("mask"), 7);
    QVERIFY(isNear(editor.get("masks").toList().last().toRectF(), {0.35, 0.4, 0.3, 0.2}));
    // One removal more than there are masks. The ninth must do nothing, and without a mask there
    // are no levers either.
    for (int i = 0; i < 9; ++i) screen.removeMask();
    QCOMPARE(editor.get("maskCount"), 0);
    QCOMPARE(editor.get("levers").value<ListRows*>()->count(), 0);
  }

  void nothingIsLeftWithoutAQuestion() {
    Editor editor;
    // With nothing changed, the screen closes without asking. Two routes are left below it, and
    // opening it again makes three.
    editor.back();
    QCOMPARE(editor.routes(), 2);
    editor.open();
    editor.use("顺时针旋转");
    editor.back();
    editor.click("继续编辑");
    QCOMPARE(editor.routes(), 3);
    QVERIFY(editor.get("edited").toBool());
    editor.back();
    editor.click("放弃修改");
    QTRY_COMPARE(editor.routes(), 2);
    // Leaving without saving must not touch the stored draft.
    QCOMPARE(editor.repository->drafts().entries.first()->snapshotText(), editor.draft.snapshotText());
  }

  void aFailureLeavesTheEditAsItWas() {
    Editor editor;
    editor.use("顺时针旋转");
    // The stored draft changes behind the open screen, which must then refuse to write over it.
    editor.repository->saveDraft(editor.draft.edit({.body = "written elsewhere"}));
    editor.use("保存照片副本");
    QTRY_VERIFY(!editor.get("busy").toBool());
    QCOMPARE(editor.get("message"), "记录或草稿已变化，未替换照片，请返回重新打开");
    QVERIFY(editor.get("edited").toBool() && editor.get("canUndo").toBool());
    // With the stored draft as it was, the same edit can be saved from the same screen, without
    // being made again.
    editor.repository->saveDraft(editor.draft);
    editor.use("保存照片副本");
    QVERIFY(QTest::qWaitFor([&] { return editor.closed.done(); }));
    QCOMPARE(editor.repository->drafts().entries.first()->media.first().source->id,
             editor.draft.media.first().id);
  }

  void theEntryAroundThePhotoStaysAsItIs() {
    Editor editor;
    editor.back();
    // The blanks at both ends and the photo in the middle of a line would show if the body were
    // tidied on the way.
    editor.draft = editor.draft.edit({.body = " ab\n![one](media:1)\ncd "});
    editor.repository->saveDraft(editor.draft);
    openJournalEditor(editor.draft);
    QTest::qWait(50);
    auto* const text = editor.find(editor.view.contentItem(),
                                   [](QQuickItem* item) { return item->inherits("QQuickTextArea"); });
    // Becomes null if the item is destroyed, which shows later whether the text field was kept or
    // built again. A new one would lose its cursor and its history.
    const QPointer writing = text;
    editor.tool("编辑照片")->forceActiveFocus(Qt::TabFocusReason);
    editor.press(Qt::Key_Return);
    QTRY_VERIFY(editor.tool("顺时针旋转"));
    editor.use("顺时针旋转");
    editor.use("保存照片副本");
    // The focus returns to the button from which the photo was opened, so the keyboard can go on
    // from there.
    QTRY_VERIFY(editor.tool("编辑照片") && editor.tool("编辑照片")->hasActiveFocus());
    QVERIFY(writing);
    const auto stored = *editor.repository->drafts().entries.first();
    QCOMPARE(stored.body, editor.draft.body);
    QCOMPARE(stored.media.first().source->id, editor.draft.media.first().id);

    // When only the photo was replaced, following the other draft keeps the key, although the
    // attachment changes. When the text was changed elsewhere, the key must be a new one.
    JournalEditedEntry entry(stored);
    const int key = entry.keyOf(0);
    entry.follow(editor.draft);
    QCOMPARE(entry.entry().snapshotText(), editor.draft.snapshotText());
    QCOMPARE(entry.attachments().first().id, editor.draft.media.first().id);
    QCOMPARE(entry.keyOf(0), key);
    entry.follow(stored.edit({.body = "written elsewhere"}));
    QVERIFY(entry.keyOf(0) != key);
  }
};

QTEST_MAIN(PhotoEditorScreenTest)
#include "photo_editor_screen_test.moc"
