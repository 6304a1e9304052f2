#pragma once

// Every Qt header that the sources of this folder use; precompiled. Nothing outside
// platform/ui/src may include it.
#include <QtCore/QtCore>
#include <QtGui/QtGui>
#include <QtPrintSupport/QtPrintSupport>
#include <QtWidgets/QtWidgets>
