#pragma once
#include <QCoroTask>
#include <QUrl>

// Hands a link, such as a telephone number or a web page, to the desktop's program for it. False when there
// is none.
QCoro::Task<bool> openLink(QUrl link);
