#pragma once
#include <QString>
#include <functional>
#include <memory>
#include <optional>

enum class CloudAutoSyncPhase {
  signedOut,  // nobody is signed in to the workspace with which the program is used
  waiting,    // nothing is known to be wrong; something may still be to be sent
  syncing,
  synced,
  paused,     // the user has switched the sync off
  attention,  // there is something that only he can do
};

struct CloudAutoSyncState {
  CloudAutoSyncPhase phase = CloudAutoSyncPhase::waiting;
  std::optional<QString> scope;                           // of the workspace that this is about
  std::function<QString()> text;                          // in the language of the moment
  bool asked = false;                                     // the user waits for the pass that runs
  bool inVain = false;                                    // he waited for one that failed, as they still do
  std::shared_ptr<const CloudAutoSyncState> before = {};  // while one runs: how it stood when that began

  QString message() const { return text ? text() : QString(); }

  // What is known, for who only looks on: he sees and hears nothing of a pass that runs.
  CloudAutoSyncState known() const { return before ? *before : *this; }
};
