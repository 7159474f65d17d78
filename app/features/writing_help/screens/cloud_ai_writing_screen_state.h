#pragma once
#include "core/time/clock.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"
#include "features/writing_help/providers/writing_help_provider.h"
#include "features/writing_help/services/cloud_ai_service.h"

// Where the author of a draft asks a text model for a better wording of it, and takes the suggestion over or
// not. Each request needs both ticks anew.
class CloudAIWritingScreenState : public CloudEntryPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool offered READ offered NOTIFY changed)         // by this build
  Q_PROPERTY(bool paused READ paused NOTIFY changed)           // nobody is there: nothing is shown or sent
  Q_PROPERTY(QString failure READ failureText NOTIFY changed)  // may be empty
  Q_PROPERTY(QString body READ body CONSTANT)

  // The last request
  Q_PROPERTY(bool hasTask READ hasTask NOTIFY changed)
  Q_PROPERTY(QVariantMap task READ task NOTIFY changed)   // { phase, label, original, candidate }, or nothing
  Q_PROPERTY(bool underWay READ underWay NOTIFY changed)  // the service works on it
  Q_PROPERTY(bool canGiveUp READ canGiveUp NOTIFY changed)
  Q_PROPERTY(bool givingUp MEMBER givingUp NOTIFY changed)
  Q_PROPERTY(QVariantList earlier READ earlier NOTIFY changed)  // { provider, original }

  // The next one
  Q_PROPERTY(bool canAsk READ canAsk NOTIFY changed)
  Q_PROPERTY(QVariantList models READ models NOTIFY changed)  // { value, label }
  Q_PROPERTY(QString model READ model WRITE setModel NOTIFY changed)
  Q_PROPERTY(QString style READ style WRITE setStyle NOTIFY changed)

  // What the user agrees to for the next request, or for the one that is to be sent again
  Q_PROPERTY(QVariantMap terms READ terms NOTIFY changed)  // { model, region, notice }, or nothing
  Q_PROPERTY(bool mayBeSent READ mayBeSent WRITE setMayBeSent NOTIFY changed)
  Q_PROPERTY(bool hasRights READ hasRights WRITE setHasRights NOTIFY changed)

 public:
  CloudAIWritingScreenState(const QString& scope, const CloudDraft& draft);

  Q_INVOKABLE Job<> query();    // what is offered
  Q_INVOKABLE Job<> refresh();  // how the last request stands
  Q_INVOKABLE Job<> generate();
  Q_INVOKABLE Job<> sendAgain();  // when nobody knows whether it arrived
  Q_INVOKABLE Job<> adopt();
  Q_INVOKABLE Job<> restore();
  Q_INVOKABLE Job<> giveUp();

 signals:
  void draftChanged(const CloudDraft& draft);  // as it is stored now; the page closes in the same step
  void refused();                              // an action has failed: `failure` says why

 private:
  bool offered() { return watch(cloudAIEnabledProvider); }
  bool paused() const;
  QString failureText();
  QString body() const { return draft.journal.body; }
  bool hasTask() { return current().has_value(); }
  QVariantMap task();
  bool underWay();
  bool canGiveUp();
  QVariantList earlier();
  bool canAsk();
  QVariantList models() const;
  QString model() const { return chosen; }
  void setModel(const QString& id);
  QString style() const { return chosenStyle; }
  void setStyle(const QString& name);
  QVariantMap terms();
  bool mayBeSent() { return consent().toSend; }
  bool hasRights() { return consent().ofRights; }
  void setMayBeSent(bool on);
  void setHasRights(bool on);

  bool authorised();  // something may be begun, sent or written
  CloudAIStore::IsCurrent whileAuthorised();

  std::optional<CloudAITask> current();
  std::optional<CloudAIModel> askedAbout();
  QString matter();
  CloudAIStore::Consent consent();
  void agree(CloudAIStore::Consent next);

  using Service = std::shared_ptr<CloudAIService>;
  Job<> run(std::function<Job<>(Service)> action);
  Job<> load(Service service);
  Job<> ask(Service service);
  Job<> askAgain(Service service);
  Job<> takeOver(Service service);
  Job<> takeBack(Service service);
  Job<> follow();
  void finish(const CloudDraft& changed);

  const CloudDraft draft;
  const std::shared_ptr<CloudSignIn> signIn;  // another one is not asked to go on with this
  CloudAITasks tasks;
  std::vector<CloudAIModel> offers;
  QString chosen, chosenStyle = "natural";

  CloudAIStore::Consent given;
  QString givenFor;

  std::function<QString()> failure;
  bool givingUp = false;
  Timer nextLook;  // at what the service works on
};
