/*
 * Tries to open the address and shows a snack bar on the page when openLink() yields false.
 */
#include "features/journal/widgets/open_address.h"

#include "core/runtime/open_link.h"

Job<> openAddress(ScreenState& page, QString address) {
  if (!co_await openLink(QUrl(address)))
    page.snackBars()->showAtOnce(AppText::translate("暂时无法打开这个链接"));
}
