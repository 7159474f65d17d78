#pragma once
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// The draft of an entry. For now it can only be read.
class CloudJournalEditorScreenState : public CloudEntryPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool known READ known NOTIFY changed)
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString body READ body NOTIFY changed)

 public:
  using CloudEntryPageState::CloudEntryPageState;

  bool known() { return draft() != nullptr; }
  QString title();
  QString body();

 private:
  std::shared_ptr<const CloudDraft> draft();  // none: it was published or discarded
};
