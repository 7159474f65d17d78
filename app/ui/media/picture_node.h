#pragma once
#include <QSGImageNode>

class QQuickWindow;

// What an item paints to show a picture that is in memory; nothing without one. It takes a `fresh` one, and
// keeps the one that it has otherwise.
QSGImageNode* pictureNode(QQuickWindow* window, QSGNode* old, const QImage& picture, bool fresh = true);
