#include "features/parenting/providers/parenting_data_provider.h"

qint64 ParentingNotifier::save(ParentingKind kind, const ColumnMap& record) {
  const qint64 id = ParentingRepository::save(kind, record);
  refresh();
  return id;
}

void ParentingNotifier::remove(ParentingKind kind, qint64 id) {
  ParentingRepository::remove(kind, id);
  refresh();
}
