#include "features/pregnancy/screens/home_screen_state.h"

#include "features/pregnancy/providers/sessions_provider.h"

QString HomeScreenState::text() {
  const auto sessions = watch(sessionsProvider);
  if (sessions.error) return tr("本机的胎动记录暂时打不开，资料没有改动。");
  if (!sessions.value) return tr("正在读取");
  return AppText::translate("已记录 {0} 次胎动计数", {int(sessions.value->size())});
}
