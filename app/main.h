#pragma once
#include <QObject>

class QQuickView;

// Called by the host once it has loaded this library: starts the application and puts its root view into
// `view`, which the host shows. The application lives in the returned object; the host deletes it after the
// view.
extern "C" QObject* tandriMain(QQuickView& view, const QStringList& arguments);

// Whatever is done for the cloud without being asked, as long as the program runs.
void startCloudWork();
