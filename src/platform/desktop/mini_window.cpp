#include "platform/desktop/mini_window.h"

#include <algorithm>
#include <cmath>

#include <private/qhighdpiscaling_p.h>
#include <QGuiApplication>
#include <QScreen>

#include "kit/log.h"
#include "platform/desktop/frame_to_come.h"
#include "platform/desktop/in_sight.h"
#include "platform/desktop/window_control.h"
#include "platform/desktop/x11.h"
#include "platform/secrets_question.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace platform {
namespace {

constexpr QSize unlimited(10000, 10000);

bool isNear(QSize a, QSize b) {
  constexpr int tolerance = 4;
  return std::abs(a.width() - b.width()) <= tolerance &&
         std::abs(a.height() - b.height()) <= tolerance;
}

// Another size or place would open it, which takes the keyboard from other programs.
bool isMinimised(const QWindow& window) { return window.windowStates() & Qt::WindowMinimized; }

bool hasWindowAbove(const QWindow& window) {
  return std::ranges::any_of(QGuiApplication::topLevelWindows(), [&](const QWindow* one) {
    return one->transientParent() == &window && one->isVisible();
  });
}

QRegion allMonitors() {
  QRegion all;
  for (const QScreen* screen : QGuiApplication::screens()) all += screen->geometry();
  return all;
}

}  // namespace

QSize miniWindowSize(int tiles) {
  constexpr double tile = 118.575, gap = 8, margins = 20, titleBar = 36, controls = 72;
  const int count = std::clamp(tiles, 1, 3);
  const double height = count * tile + (count - 1) * gap + margins + titleBar + controls;
  return {330, std::max(400, static_cast<int>(std::lround(height)))};
}

MiniWindow::MiniWindow(QWindow& window) : window_(window) {
  // Of one that is maximised from the start nobody knows more.
  const QScreen& screen = *window.screen();
  keep({screen.availableGeometry().topLeft() + QPoint(10, 40), usualWindowSize(screen)});
  settling_.setSingleShot(true);
  settling_.setInterval(400ms);
  connect(&settling_, &QTimer::timeout, this, &MiniWindow::settled);
  for (const auto change :
       {&QWindow::widthChanged, &QWindow::heightChanged, &QWindow::xChanged, &QWindow::yChanged})
    connect(&window, change, this, &MiniWindow::moved);
  settled();

  // The desktop needs a moment to say who has the focus instead.
  away_.setSingleShot(true);
  away_.setInterval(150ms);
  connect(&away_, &QTimer::timeout, this, [this] {
    // Who has the keyboard then says nothing about the user, or he looks up the name of a file that
    // he is choosing here.
    if (FrameToCome::isAwaitedBy(window_) || SecretsQuestion::isPossible() ||
        hasWindowAbove(window_))
      return away_.start();
    // It has come into sight with something that he has not read yet.
    const bool waits = window_.flags().testFlag(Qt::WindowStaysOnTopHint);
    if (QGuiApplication::focusWindow() || waits) return;
    if (willHaveFocusAgainOnX11(window_)) return away_.start();
    Q_EMIT leftBehind();
  });
  connect(qGuiApp, &QGuiApplication::focusWindowChanged, this, &MiniWindow::focusChanged);
  connect(&window, &QWindow::windowStateChanged, this, [this](Qt::WindowState state) {
    if (FrameToCome::isAwaitedBy(window_)) return;
    if (state == Qt::WindowMinimized)
      Q_EMIT leftBehind();
    else if (on_)
      take(tiles_);  // People may have come or gone meanwhile.
  });
}

MiniWindow::~MiniWindow() {
  exit();
  setAlwaysOnTop(window_, false);
}

bool MiniWindow::isPossible() { return QGuiApplication::platformName() == "xcb"_L1; }

void MiniWindow::focusChanged() {
  if (!QGuiApplication::focusWindow()) return away_.start();
  away_.stop();
  if (!on_) setAlwaysOnTop(window_, false);
}

void MiniWindow::meetingBegins() {
  window_.alert(0);  // It may be minimised, or on another workspace.
  // Without a window manager nobody says who has the keyboard.
  if (!isMinimised(window_) && hasParentOnX11(window_)) focusChanged();
}

void MiniWindow::enter(int tiles) {
  if (on_) return take(tiles);
  if (isMinimised(window_)) {
    // It may have waited for this to get back its normal size.
    window_.setWindowStates(window_.windowStates() & ~Qt::WindowMinimized);
    // GNOME opens none that does not ask for the keyboard, too.
    activateOnX11(window_);
  }
  normal_.states = window_.windowStates();
  // It is maximised again on the monitor on which it stands, which may be another by now.
  const QScreen& screen = *window_.screen();
  const QRect place = QHighDpi::fromNativeGlobalPosition(normal_.pixels, &window_);
  if (normal_.states && !screen.geometry().contains(place.center()))
    keep(within(screen.availableGeometry(), place, normal_.frame));
  normal_.minimum = window_.minimumSize();
  normal_.hasParent = hasParentOnX11(window_);
  if (normal_.states) window_.setWindowStates(Qt::WindowNoState);
  freeSizeOnX11(window_);
  on_ = true;
  // In this order, also on the way back: otherwise GNOME goes on painting the window in the size
  // that it has right after its frame has changed.
  const OneStepOnX11 step;
  take(tiles);
  setFloating(window_, true);
  // Again, now without the frame: otherwise GNOME's window manager learns this size only with its
  // next picture, and a mouse that moves before that keeps it from ever laying out windows again.
  wanted_ = {};
  take(tiles);
}

void MiniWindow::setTiles(int tiles) {
  if (on_) take(tiles);
}

// All of it within the screen: at its bottom are the microphone and the way out.
void MiniWindow::take(int tiles) {
  tiles_ = tiles;
  if (isMinimised(window_)) return;
  const QPoint before = window_.position();
  const QRect place =
      within(window_.screen()->availableGeometry(), {before, miniWindowSize(tiles)});
  const QSize size = place.size();
  if (std::exchange(wanted_, size) == size) return;
  window_.setMinimumSize({1, 1});
  window_.setMaximumSize(size);
  window_.setMinimumSize(size);
  window_.resize(size);
  if (place.topLeft() != before) window_.setPosition(place.topLeft());
  settling_.start();
}

void MiniWindow::exit() {
  if (!std::exchange(on_, false)) return;
  wanted_ = {};
  // On its way back it still has the small form's size.
  settling_.stop();
  if (!isMinimised(window_)) return restore(window_, normal_);
  window_.alert(0);
  // The meeting may be over before the user opens it.
  connect(
      &window_, &QWindow::windowStateChanged, &window_,
      [&window = window_, normal = normal_] { restore(window, normal); }, Qt::SingleShotConnection);
}

void MiniWindow::keep(const QRect& place) {
  normal_.pixels = QHighDpi::toNativeGlobalPosition(place, &window_);
}

void MiniWindow::restore(QWindow& window, const Normal& normal) {
  const QRect place = QHighDpi::fromNativeGlobalPosition(normal.pixels, &window);
  if (normal.hasParent && !hasParentOnX11(window)) new FrameToCome(window, normal.states);
  {
    const OneStepOnX11 step;
    window.setMaximumSize(unlimited);
    window.setMinimumSize(normal.minimum);
    window.resize(place.size());
    setFloating(window, false);
    // Some window managers push it aside for its new frame, and the toolkit does not ask for a
    // place that it takes for the present one.
    window.setGeometry(place.translated(0, 1));
    window.setGeometry(place);
  }
  if (allMonitors() != normal.monitors) bringIntoSight(window, normal.frame);
  if (normal.states && !FrameToCome::isAwaitedBy(window)) window.setWindowStates(normal.states);
  // A program from which files are being dragged goes on looking for the window where it was, until
  // its shape changes.
  window.setMask(QRect({}, window.size()));
  window.setMask({});
}

void MiniWindow::comeIntoSight() {
  exit();
  if (QGuiApplication::focusWindow()) return;
  setAlwaysOnTop(window_, true);
  window_.alert(0);  // It may be on another workspace.
}

void MiniWindow::moved() { settling_.start(); }

// A window that is being maximised has its new size before its new state.
void MiniWindow::settled() {
  if (!on_) {
    if (window_.windowStates() != Qt::WindowNoState) return;
    keep(window_.geometry());
    normal_.frame = window_.frameMargins();
    normal_.monitors = allMonitors();
  } else if (!isNear(window_.size(), wanted_) && window_.maximumSize() != unlimited) {
    kit::logInfo(u"[pip] the desktop gives %1x%2 in place of %3x%4"_s.arg(window_.width())
                     .arg(window_.height())
                     .arg(wanted_.width())
                     .arg(wanted_.height()));
    // Then the user may size it by hand.
    window_.setMinimumSize({1, 1});
    window_.setMaximumSize(unlimited);
  }
}

}  // namespace platform
