/*
 * Runs the form for login, registration and password reset by email. type() stores what is
 * entered, and submit() checks it, then either logs in through the account provider or goes on to
 * confirm(). That needs the challenge which sendCode() received for the same address and flow.
 * Failures of both email requests end in fail(), which picks the message and the field to return
 * to.
 */
#include "features/account/widgets/email_auth.h"

#include <QRegularExpression>

#include "features/account/providers/cloud_account_provider.h"

EmailAuth::EmailAuth() {
  // Ticks only to refresh the countdown. The last tick stops the timer but still emits, so the
  // label loses its seconds.
  connect(&second, &Timer::timeout, this, [this] {
    if (secondsToWait() == 0) second.stop();
    emit changed();
  });
}

void EmailAuth::forgetRequests() {
  challenge.reset();
  pendingCode.reset();
  pendingConfirmation.reset();
}

// The address is the one entry that survives a change of flow, so the focus skips to the password
// when it is filled in.
void EmailAuth::setFlow(Flow next) {
  currentFlow = next;
  forgetRequests();
  holderOf(cloudAccountProvider).forgetMessage();
  tell = {};
  wrong.clear();
  for (const Field field : {Password, Confirmation, Code}) at(field).clear();
  emit changed();
  emit emptied();
  emit asks(at(Email).isEmpty() ? Email : Password);
}

void EmailAuth::type(Field field, const QString& text) {
  at(field) = text;
  wrong.removeOne(field);
  if (field == Password) wrong.removeOne(Confirmation);  // they may be the same now
  // The challenge and the pending writes were made for the former address.
  if (field == Email) forgetRequests();
  emit changed();
}

bool EmailAuth::busy() { return working || watch(cloudAccountProvider).valueOr({}).busy; }

// --- What is typed

static bool isAddress(const QString& text) {
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[^\\s@]+@[^\\s@]+\\.[^\\s@]+"),
                                       QRegularExpression::UseUnicodePropertiesOption);
  return text.size() <= 254 && form.match(text.trimmed()).hasMatch();
}

bool EmailAuth::isWrong(Field field) const {
  const QString& text = typed[field];
  switch (field) {
    case Email:
      return !isAddress(text);
    case Password:
      // The lower limit counts code points, the upper one UTF-8 bytes. Twelve three-byte
      // characters make 36 bytes and pass; 43 make 129 and are refused.
      return text.toUcs4().size() < 12 || text.toUtf8().size() > 128;
    case Confirmation:
      return currentFlow != Login && text != typed[Password];
    case Code:
      return currentFlow != Login && text.size() != 6;  // only digits get in
  }
  return false;
}

QStringList EmailAuth::errors() const {
  // Indexed by Field, as is the result, so the order must follow the enum. Fields without an error
  // stay empty strings.
  const QStringList all{tr("请输入有效的邮箱地址"), tr("请输入至少 12 个字符、最多 128 字节的密码"),
                        tr("两次密码不一致"), tr("请输入 6 位验证码")};
  QStringList shown(4);
  for (const Field field : wrong) shown[field] = all[field];
  return shown;
}

// The first field that is wrong gets the focus. A password cannot be read: it is typed anew.
bool EmailAuth::check() {
  wrong.clear();
  // This order decides which field comes first in wrong and so gets the focus.
  for (const Field field : {Email, Password, Confirmation, Code})
    if (isWrong(field)) wrong += field;
  emit changed();
  if (wrong.isEmpty()) return true;
  emit asks(wrong.first());
  if (wrong.first() == Password || wrong.first() == Confirmation) emit refused(wrong.first());
  return false;
}

// While none can be sent, whoever types on does so in its field.
void EmailAuth::askForCode() { canSendCode() ? emit asksForCode() : emit asks(Code); }

// Goes to the first empty field and submits only when none is left. Login skips everything after
// the password. A registration with only the address filled in goes to the password.
void EmailAuth::enter() {
  for (const Field field : {Email, Password, Confirmation, Code}) {
    if (!at(field).isEmpty() || (currentFlow == Login && field > Password)) continue;
    if (field == Code && !challenge) return askForCode();
    return emit asks(field);
  }
  submit();
}

// --- Requests

void EmailAuth::say(std::function<QString()> text) {
  tell = std::move(text);
  emit changed();
}

// The text in otherwise must outlive this call, as a literal does: the stored function keeps just
// the pointer and translates when it is called.
void EmailAuth::fail(const std::exception& failure, const char* otherwise, PendingWrite& pending) {
  working = false;
  const auto* told = dynamic_cast<const CloudFailure*>(&failure);
  if (!told) return say([otherwise] { return tr(otherwise); });
  // Reached only for a CloudFailure; after anything else the pending write is left as it was.
  pending.fail(*told);
  say([told = *told] { return told.message(); });
  if (told->code == "email_code_invalid") emit refused(Code);
  if (told->code == "email_already_registered" || told->code == "invalid_email") emit asks(Email);
}

int EmailAuth::secondsToWait() const {
  if (!resendTime) return 0;
  // Rounded up, so 0.2 seconds left still shows 1 and 0 means the time has passed. The clamp turns
  // a past time into 0 and caps the wait at 60.
  return int(std::clamp<qint64>(std::chrono::ceil<std::chrono::seconds>(*resendTime - Instant::now()).count(),
                                0, 60));
}

QString EmailAuth::sendLabel() const {
  if (const int seconds = secondsToWait()) return AppText::translate("{0} 秒后可重新发送", {seconds});
  return pendingCode ? tr("重试发送验证码") : tr("发送验证码");
}

Job<> EmailAuth::sendCode() {
  if (!canSendCode()) co_return;
  if (isWrong(Email)) {
    wrong = {Email};
    say({});  // what it said of an earlier request
    emit asks(Email);
    co_return;
  }
  const auto api = read(cloudApiProvider);
  if (!api) co_return;
  auto write =
      pendingCode.begin("/v1/auth/email/code",
                        {{"email", address()}, {"purpose", currentFlow == Register ? "register" : "reset"}});
  working = true;
  say({});
  try {
    auto sent = co_await api->requestEmailCode(write);
    // Only now, so a failed sending leaves an earlier challenge usable. It must come before the
    // next line, or it would drop the new challenge as well.
    forgetRequests();
    challenge = sent;
    at(Code).clear();
    // forgetRequests() does not touch this, so the wait goes on when the address or the flow
    // changes.
    resendTime = Instant::now() + std::chrono::minutes(1);
    second.every(std::chrono::seconds(1));
    working = false;
    say([] { return tr("验证邮件已发送，请查看收件箱或垃圾邮件。验证码 10 分钟内有效。"); });
    emit emptied();
    emit asks(Code);
  } catch (const std::exception& failure) {
    fail(failure, QT_TR_NOOP("邮件暂未发送，请稍后重试。"), pendingCode);
  }
}

Job<> EmailAuth::submit() {
  if (busy() || !check()) co_return;
  if (currentFlow != Login) co_return co_await confirm();
  say({});  // how it ends is in the account's state
  co_await holderOf(cloudAccountProvider).login(at(Email), at(Password));
  // A missing session is how a failed login shows here.
  if (!read(cloudAccountProvider).valueOr({}).session) emit refused(Password);
}

Job<> EmailAuth::confirm() {
  const auto api = read(cloudApiProvider);
  if (!api) co_return;
  // A missing or expired challenge is caught here, before anything is sent.
  if (!challenge || challenge->expiresAt <= Instant::now()) {
    say([] { return tr("请先获取有效的邮箱验证码。"); });
    askForCode();
    co_return;
  }
  // Noted now, because setFlow(Login) changes currentFlow before the message is chosen.
  const bool reset = currentFlow == Reset;
  auto write = pendingConfirmation.begin(reset ? "/v1/auth/email/reset-password" : "/v1/auth/email/register",
                                         {{"email", address()},
                                          {"challenge_id", challenge->challengeId},
                                          {"code", at(Code)},
                                          {"password", at(Password)}});
  working = true;
  say({});
  try {
    co_await api->confirmEmail(write);
    working = false;
    setFlow(Login);
    // After setFlow(), which clears the message.
    say([reset] {
      return reset ? tr("密码已重置，其他设备已退出。请使用新密码登录。")
                   : tr("邮箱验证成功，注册已完成。请使用密码登录。");
    });
  } catch (const std::exception& failure) {
    fail(failure, QT_TR_NOOP("操作未完成，请重试。"), pendingConfirmation);
  }
}
