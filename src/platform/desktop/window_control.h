// What a window asks of the desktop beyond its own size and state.
#pragma once

#include <QByteArray>
#include <QScreen>
#include <QWindow>

namespace platform {

// Of the program's window, where the screen has room for it.
QSize usualWindowSize(const QScreen& screen);

// Restores a minimised window and makes it the active one. The token is the one that the desktop
// gave to the start that asked for this.
void bringToFront(QWindow& window, const QByteArray& activationToken = {});
QByteArray activationTokenOfThisStart();
// The first window will tell the desktop that the program has started, which GNOME 43 waits for.
// To be called before the toolkit begins: it loads GTK, which takes the older name of the start
// away.
void answerThisStart();

void setAlwaysOnTop(QWindow& window, bool on);
// Always on top, and without a frame.
void setFloating(QWindow& window, bool on);

}  // namespace platform
