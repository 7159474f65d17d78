/*
 * Gets the text for a stored exception by rethrowing it, since an exception_ptr cannot be
 * inspected directly.
 */
#include "features/cloud_family/widgets/family_load.h"

#include "core/l10n/app_text.h"

QString FamilyLoad::reason(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& failure) {
    return messageOf(failure, AppText::translate("暂时无法读取家庭，请重试。"));
  }
}
