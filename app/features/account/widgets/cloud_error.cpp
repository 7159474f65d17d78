/*
 * Shows a failure in the page's snack bar and logs the type of one that is not a CloudFailure.
 */
#include "features/account/widgets/cloud_error.h"

#include "core/cloud/cloud_failure.h"

void cloudError(const ViewState& page, const std::exception& failure) {
  const auto* told = dynamic_cast<const CloudFailure*>(&failure);
  if (!told) qWarning("a failure beside the cloud: %s", typeid(failure).name());
  page.snackBars()->showAtOnce(told ? told->message()
                                    : AppText::translate("操作未完成，原记录仍保留，请重试。"));
}
