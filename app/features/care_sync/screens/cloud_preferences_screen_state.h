#pragma once
#include "core/navigation/loading_screen_state.h"
#include "core/state/list_rows.h"
#include "features/care_sync/services/cloud_preferences_sync.h"

// How the family's settings stand with the cloud. When they were changed on two machines, the user compares
// the two sets and keeps one.
class CloudPreferencesScreenState : public LoadingScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool locked READ locked NOTIFY changed)    // not the account with which the program is used
  Q_PROPERTY(bool missing READ missing NOTIFY changed)  // the cloud no longer has what both agreed on
  Q_PROPERTY(bool choosing READ choosing NOTIFY changed)
  Q_PROPERTY(int different READ different NOTIFY changed)
  Q_PROPERTY(int all READ all CONSTANT)
  Q_PROPERTY(bool showsAll MEMBER showsAll NOTIFY changed)  // equal settings too
  Q_PROPERTY(ListRows* settings READ settings CONSTANT)
  Q_PROPERTY(bool cloudUsable READ cloudUsable NOTIFY changed)  // it has a set to choose

 public:
  CloudPreferencesScreenState();

  bool locked();
  bool missing();
  bool choosing() { return seen().has_value() && !missing(); }
  int different();
  int all() const;
  ListRows* settings() { return &rows; }  // { title, here, cloud }
  bool cloudUsable();

  Q_INVOKABLE Job<> keepThis() { return resolve(false); }
  Q_INVOKABLE Job<> takeCloud() { return resolve(true); }

 private:
  std::optional<CloudPreferencesSync::Conflict> seen();
  struct Sets;
  Sets sets();
  void showRows();
  Job<> resolve(bool useRemote);

  bool showsAll = false;
  ListRows rows;
};
