#pragma once
#include <QSGImageNode>

class QQuickWindow;

// What an item paints to show a picture that is in memory; nothing without one. It takes a `fresh` one, and
// keeps the one that it has otherwise.
QSGImageNode* pictureNode(QQuickWindow* window, QSGNode* old, const QImage& picture, bool fresh = true);

// Where it is painted in an item: all over it, or `whole`, in its own shape and in the middle.
QRectF pictureArea(const QRectF& item, const QImage& picture, bool whole);
