#pragma once
#include <QObject>

// Tells SystemLooks what the desktop's portal says about looks, and follows it. Without a portal the look is
// the day's, with the designed contrast and sizes.
class DesktopPortal : public QObject {
 public:
  DesktopPortal();
};
