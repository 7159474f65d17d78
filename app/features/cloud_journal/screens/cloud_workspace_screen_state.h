#pragma once
#include "core/state/list_rows.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// The memories of a workspace, as the tab of the shell: all entries and drafts, the newest day first.
class CloudWorkspaceScreenState : public CloudPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(ListRows* entries READ entries CONSTANT)

 public:
  CloudWorkspaceScreenState(const QString& scope, const QString& babyId);

  bool loading() override;               // also while the account is read or checked
  ListRows* entries() { return &rows; }  // { id, draft, title, details }

  Q_INVOKABLE void write();
  Q_INVOKABLE void open(const QString& id, bool draft);

 private:
  void showRows();

  const QString babyId;
  ListRows rows;
};
