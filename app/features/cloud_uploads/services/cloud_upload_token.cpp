/*
 * Keeps the token of an upload in a vault entry named after installation, scope and task, together
 * with the request that completes the upload. When it is read, the whole entry is compared with
 * one built anew from the task, so a token stored for another task or other contents is refused.
 */
#include "features/cloud_uploads/services/cloud_upload_token.h"

#include <QRegularExpression>

#include "core/cloud/secure_store.h"

static DeviceCredentialVault vaultOf(const CloudUploadStore& store, const CloudUploadTask& task) {
  return {"tandri.upload." + QStringList{task.installation, store.scope(), task.id}.join('.')};
}

// Must give the same text for the same task each time: a field added or changed here makes the
// entries already stored fail in uploadToken().
static QString entryFor(const CloudUploadStore& store, const CloudUploadTask& task, const QString& token) {
  const CloudWrite complete = task.complete(token);
  return writeJson({{"schema", 1},
                    {"scope", store.scope()},
                    {"installation", task.installation},
                    {"id", task.id},
                    {"token", token},
                    {"key", complete.key},
                    {"body", complete.body}});
}

bool isUploadToken(const QString& text) {
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[A-Za-z0-9_-]{43}"));
  return form.match(text).hasMatch();
}

Job<std::optional<QString>> uploadToken(CloudUploadStore& store, CloudUploadTask task) {
  const auto entry = co_await vaultOf(store, task).read();
  if (!entry) co_return std::nullopt;
  QString token;
  // Broken JSON leaves the token blank and fails the check below. Only a missing entry means that
  // there is no token.
  try {
    token = parseJson(*entry).at("token").get<QString>();
  } catch (const JsonError&) {
  }
  requireSecured(isUploadToken(token) && *entry == entryFor(store, task, token));
  co_return token;
}

Job<> keepUploadToken(CloudUploadStore& store, CloudUploadTask task, QString token) {
  require(isUploadToken(token), "invalid_upload_response");
  co_await vaultOf(store, task).write(entryFor(store, task, token));
  // If the upload was removed meanwhile, nobody else will look for its token any more.
  const auto now = store.get(task.id);
  // Asked after the write, since a removal during it would otherwise go unnoticed.
  if (now && now->open()) co_return;
  co_await vaultOf(store, task).remove();
  throw CloudFailure("upload_lease_lost");
}

Job<> forgetUploadToken(CloudUploadStore& store, CloudUploadTask task) {
  co_await vaultOf(store, task).remove();
}
