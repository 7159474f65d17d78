/*
 * Takes an invitation code, shows what it offers and joins the family once that is confirmed.
 * Whether there is a preview decides the step: without one the main button checks the code, with
 * one it accepts. Preview and message are replaced together in one place, which also drops the
 * token when the offer goes. The text can change while an answer is awaited, so an answer is
 * compared with the text it was asked for.
 */
#include "features/cloud_family/screens/cloud_family_join_screen_state.h"

#include <QClipboard>
#include <QGuiApplication>

#include "core/runtime/composed_word.h"
#include "features/cloud_family/models/cloud_invitation_code.h"
#include "features/cloud_family/services/cloud_family_api.h"
#include "features/cloud_family/widgets/family_load.h"
#include "features/cloud_family/widgets/run_family_action.h"

CloudFamilyJoinScreenState::CloudFamilyJoinScreenState(const QString& scope) : CloudPageState(scope) {
  connect(this, &ScreenState::changed, this, &CloudFamilyJoinScreenState::followRefusal);
}

// --- What the page shows

// A code that is pasted before, into or behind an earlier one takes its place: together they are none.
static QString newestCode(const QString& earlier, const QString& now) {
  const qsizetype added = now.size() - earlier.size();
  // Nothing was added, or there was no code before: the text stands as it is.
  if (added <= 0 || !earlier.contains("TD1.")) return now;
  // Tries each place where the added part may have gone in. From "TD1.a" to "TD1.aTD1.b" five
  // characters were added; at 5 they are "TD1.b", and without them the earlier text is left, so
  // "TD1.b" is the result. At 0 the rest would be "TD1.b", which is not the earlier text.
  for (qsizetype at = 0; at <= earlier.size(); ++at) {
    const QString pasted = now.mid(at, added).trimmed();
    if (pasted.startsWith("TD1.") && QString(now).remove(at, added) == earlier) return pasted;
  }
  return now;
}

void CloudFamilyJoinScreenState::setCode(const QString& code) {
  // The same text again must not drop the offer or the message, as show({}) below does for a new
  // one.
  if (code == typed) return;
  typed = newestCode(typed, code);
  show({});
}

QVariantMap CloudFamilyJoinScreenState::offer() const {
  if (!preview) return {};
  return {{"family", preview->familyName},
          {"baby", AppText::translate("宝宝：{0}", {preview->babyName})},
          {"role", AppText::translate("身份：{0}", {familyRoleLabel(preview->role)})},
          {"details", familyRoleDetails(preview->role)},
          {"care", preview->careAccess}};
}

bool CloudFamilyJoinScreenState::held() {
  const auto pending = watch(cloudFamilyPendingProvider);
  // If the pending change could not be read, there may be one, so that counts as held too.
  return pending.failed() || pending.valueOr({});
}
bool CloudFamilyJoinScreenState::ready() {
  return step == Step::none && !held() && !watch(cloudFamilyPendingProvider).loading;
}

QString CloudFamilyJoinScreenState::action() {
  if (held()) return tr("请先核对家庭操作");
  if (step == Step::accept) return tr("正在加入…");
  if (step == Step::check) return tr("正在核对…");
  return preview ? tr("确认加入") : tr("核对邀请");
}

void CloudFamilyJoinScreenState::show(std::optional<CloudInvitePreview> next,
                                      std::function<QString()> message) {
  // Compared before preview is replaced. An offer that gives way to a newer offer is not a new
  // step and sends no stepChanged.
  const bool turns = preview.has_value() != next.has_value();
  preview = std::move(next);
  failure = std::move(message);
  if (!preview) token.clear();
  emit changed();
  if (turns) emit stepChanged();
}

void CloudFamilyJoinScreenState::goBack() {
  if (step == Step::none) show({});
}

// --- The steps

static std::function<QString()> messageOf(const std::exception& failure) {
  // The failure is copied into the function, since the caught exception is gone by the time the
  // message is asked for.
  if (const auto* told = dynamic_cast<const CloudFailure*>(&failure))
    return [told = *told] { return told.message(); };
  qWarning("an invitation could not be checked: %s", typeid(failure).name());
  return [] { return CloudFamilyJoinScreenState::tr("无法核对邀请，请重试。"); };
}

void CloudFamilyJoinScreenState::paste() {
  if (!ready()) return;
  const QString text = QGuiApplication::clipboard()->text().trimmed();
  try {
    CloudInvitationCode::decode(cloud().api->endpoint, text);
    // Reached only if the code could be decoded: a clipboard without one leaves the typed text
    // alone.
    typed = text;
    show({});
  } catch (const CloudFailure& failure) {
    show({}, failure.code == "invalid_invitation"
                 ? [] { return tr("剪贴板里没有完整的邀请口令，请复制后再试。"); }
                 : messageOf(failure));
  }
}

Job<> CloudFamilyJoinScreenState::proceed() {
  // A word still being composed has to be in typed before that is read below.
  takeInComposedWord();
  if (!ready() || typed.trimmed().isEmpty()) co_return;
  step = preview ? Step::accept : Step::check;
  failure = {};
  const auto work = startWork();
  // Both catch standard exceptions themselves, so a failed request still gets to the line that
  // sets the step back.
  co_await (preview ? accept() : check());
  step = Step::none;
}

Job<> CloudFamilyJoinScreenState::check() {
  const QString asked = typed;
  try {
    const QString secret = CloudInvitationCode::decode(cloud().api->endpoint, asked);
    const auto offered = co_await previewInvite(cloud(), secret);
    // Neither the offer nor, below, a failure is shown for a text that has been replaced
    // meanwhile.
    if (typed != asked) co_return;  // the answer is about another code
    token = secret;
    show(offered);
  } catch (const std::exception& failure) {
    if (typed == asked) show({}, messageOf(failure));
  }
}

Job<> CloudFamilyJoinScreenState::accept() {
  try {
    const auto now = co_await previewInvite(cloud(), token);
    // The offer is read once more just before joining. If it differs from the one on the page, the
    // new one is shown and has to be confirmed by another click.
    if (now != *preview) {
      show(now, [] { return tr("邀请信息有更新，请重新核对后再确认。"); });
      co_return;
    }
    if (co_await runFamilyAction(*this, CloudFamilyOperation::accept(token, now))) {
      close(true);
      co_return;
    }
    // Not joined, yet no exception. If the change was kept as pending, held() takes over the page;
    // if not, the offer and its token stay, so that the user can try again.
    const auto kept = co_await holderOf(cloudFamilyPendingProvider).settled();
    if (!kept) show(preview, [] { return tr("加入尚未确认，请重新核对邀请后再试。"); });
  } catch (const std::exception& failure) {
    show({}, messageOf(failure));
  }
}

// The service may also say no when the change that is kept was sent again.
void CloudFamilyJoinScreenState::followRefusal() {
  const auto kept = watch(cloudFamilyPendingProvider).valueOr({});
  const bool isRefused = kept && kept->is("accept") && kept->failure;
  const QString now = isRefused ? kept->key() : QString();
  // Each refusal is told once. show() emits changed, which calls this again; the key is remembered
  // by then and ends the recursion. Once no refusal is kept, the key is empty again.
  if (std::exchange(refused, now) == now || !isRefused || typed.isEmpty()) return;
  show({}, [failure = CloudFailure(*kept->failure)] { return failure.message(); });
}
