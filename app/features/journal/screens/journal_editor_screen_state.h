#pragma once
#include "core/navigation/screen_state.h"
#include "core/state/list_rows.h"
#include "core/time/clock.h"
#include "features/journal/models/journal_edited_entry.h"
#include "features/journal/models/suggested_milestone.h"
#include "features/journal/services/journal_repository.h"

// Opens the stored draft of an entry, else the entry, else a new one that begins with what is given. The job
// ends when the editor closes.
Job<QVariant> openJournalEditor(const std::optional<JournalEntry>& entry = {},
                                const JournalEntry::Changes& beginning = {});

// Where an entry is written. All that is changed goes into its stored draft, soon and by itself; only saving
// makes a new version of the entry.
class JournalEditorScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool isNew READ isNew CONSTANT)
  Q_PROPERTY(ListRows* parts READ parts CONSTANT)  // texts and attachments as they follow each other
  Q_PROPERTY(QString date READ date NOTIFY changed)
  Q_PROPERTY(QVariantList kinds READ kinds NOTIFY changed)
  Q_PROPERTY(int kind READ kind WRITE setKind NOTIFY changed)
  Q_PROPERTY(QString milestone READ milestone WRITE setMilestone NOTIFY changed)
  Q_PROPERTY(QString status READ status NOTIFY changed)
  Q_PROPERTY(QString error MEMBER error NOTIFY changed)
  Q_PROPERTY(bool busy MEMBER busy NOTIFY changed)
  Q_PROPERTY(bool saving MEMBER saving NOTIFY changed)
  Q_PROPERTY(bool unkept MEMBER unkept NOTIFY changed)  // something is not in the stored draft yet
  Q_PROPERTY(bool isBlank READ isBlank NOTIFY changed)
  Q_PROPERTY(QString length READ length NOTIFY changed)
  Q_PROPERTY(bool tooLong READ tooLong NOTIFY changed)
  Q_PROPERTY(int photos READ photos NOTIFY changed)
  Q_PROPERTY(int videos READ videos NOTIFY changed)
  Q_PROPERTY(bool takesPhotos READ takesPhotos NOTIFY changed)
  Q_PROPERTY(bool takesVideo READ takesVideo NOTIFY changed)
  Q_PROPERTY(QString importing READ importing NOTIFY changed)  // how far it is; empty when nothing is added
  Q_PROPERTY(double imported MEMBER imported NOTIFY changed)   // from 0 to 1

 public:
  explicit JournalEditorScreenState(const JournalEntry& draft);
  ~JournalEditorScreenState() override;

  Q_INVOKABLE void setText(int text, const QString& value);
  Q_INVOKABLE void setCaption(int attachment, const QString& value);
  Q_INVOKABLE void suggestMilestone(const QString& name) { setMilestone(idea.next(milestone(), name)); }
  Q_INVOKABLE QString stamp() const;  // of the entry's day

  Q_INVOKABLE void writeOn();  // puts the cursor after the last word

  // Lets the user choose photos, or a video, and puts them where the cursor is in a text.
  Q_INVOKABLE Job<> pick(bool video, int text, int cursor);
  Q_INVOKABLE void stopImport() { stop.request_stop(); }  // what is there already stays
  Q_INVOKABLE Job<> look(int attachment);                 // at it and the others, in full size
  Q_INVOKABLE Job<> editPhoto(int attachment);
  // Whoever writes in a text beside an attachment that moves or goes writes on there. When it goes, a short
  // message offers the way back.
  Q_INVOKABLE void move(int attachment, bool up, int text = -1, int cursor = 0);
  Q_INVOKABLE void remove(int attachment, int text, int cursor);
  Q_INVOKABLE bool takeBack();  // false when that was not the last change

  Q_INVOKABLE Job<> chooseDate();
  Q_INVOKABLE Job<> save();
  Q_INVOKABLE Job<> leave();
  Q_INVOKABLE void keep();  // with the word that is still being composed

 signals:
  void writeAt(int text, int cursor);  // the cursor goes there
  void carried(int text, int cursor);  // there it is now, and the page stays where it is

 private:
  bool isNew() const { return edited.entry().version == 0; }
  ListRows* parts() { return &rows; }
  QString date() const { return journalDate(edited.entry().eventDate); }
  static QVariantList kinds();
  int kind() const { return int(edited.entry().kind); }
  void setKind(int kind);
  QString milestone() const { return edited.entry().milestone.value_or(QString()); }
  void setMilestone(const QString& name);
  QString status() const;
  bool isBlank() const;
  qsizetype characters() const { return edited.entry().body.toUcs4().size(); }
  QString length() const { return QString("%1/%2").arg(characters()).arg(JournalEntry::mostCharacters); }
  bool tooLong() const { return characters() > JournalEntry::mostCharacters; }
  int photos() const { return int(edited.entry().count(JournalMediaKind::photo)); }
  int videos() const { return int(edited.entry().count(JournalMediaKind::video)); }
  bool takesPhotos() const { return !busy && photos() < JournalEntry::mostPhotos; }
  bool takesVideo() const { return !busy && videos() < JournalEntry::mostVideos; }
  QString importing() const;

  void note(bool isChanged);
  void endOffer();
  void showParts();
  QVariantMap textRow(int text) const;
  QVariantMap attachmentRow(int attachment) const;

  Job<> importFiles(QStringList paths, JournalMediaKind kind, int text, int cursor);

  std::shared_ptr<const JournalEntry> stored() const;
  void followOtherWindow();
  void take(const JournalEntry& stored);
  void write();       // fails when it cannot be done
  void writeDraft();  // what is not kept yet; says so when it cannot be done
  bool begin();
  void finish();
  void show(const std::exception& failure);
  bool isKnownMilestone() const;
  void end();

  enum Status { Opened, Changed, Kept, Failed };

  const std::shared_ptr<JournalRepository> repository;
  JournalEditedEntry edited;
  SuggestedMilestone idea;
  QString known;  // the snapshot of the stored draft, as far as this window has heard of it
  ListRows rows;
  Timer pause, longest;  // without a change; since the first that is not written
  Timer back;            // since the user came back: by then another window has written its last words
  Status state = Opened;
  QString error;
  bool busy = false, saving = false, unkept = false;
  QString offer;                  // the message that offers to put an attachment back
  std::function<void()> putBack;  // the attachment that was removed last
  bool justRemoved = false;       // nothing has changed since
  std::stop_source stop;
  qsizetype files = 0;  // that are being imported
  double imported = 0;
  bool ended = false;  // the draft is saved or discarded
};
