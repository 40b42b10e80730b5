#include "ui/devices/held_capture.h"

#include "kit/log.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {

void HeldCapture::update() {
  if (ended_) return;
  const Device wanted = owner_.wanted();
  if (failed_ != wanted) failed_.reset();
  if (held_ != wanted) close();
  if (wanted && !failed_ && !track_ && !opening_) reach().detach();
  owner_.changed();
}

void HeldCapture::reopen() {
  close();
  update();
}

void HeldCapture::giveUp() {
  failed_ = held_;
  close();
  if (!ended_) owner_.changed();
}

kit::Task<> HeldCapture::release() {
  const auto kept = shared_from_this();
  update();
  const auto underWay = opening_;
  if (underWay) co_await *underWay;
}

void HeldCapture::end() {
  ended_ = true;
  close();
}

void HeldCapture::close() {
  held_.reset();
  if (const Track track = std::exchange(track_, nullptr)) track->stop();
}

kit::Task<> HeldCapture::reach() {
  const auto kept = shared_from_this();
  opening_.emplace();
  for (Device device = owner_.wanted(); device && !track_ && failed_ != device;
       device = ended_ ? std::nullopt : owner_.wanted()) {
    try {
      // What comes after the limit belongs to nobody and closes itself.
      auto arriving = owner_.open(*device);
      const Track track = co_await kit::withTimeout(*clock_, 10s, std::move(arriving));
      if (!ended_ && owner_.wanted() == device) {
        track_ = track;
        held_ = device;
      } else {
        track->stop();
      }
    } catch (const std::exception&) {
      kit::logWarning(u"[devices] a preview did not open: "_s + kit::currentErrorText());
      failed_ = device;
    }
  }
  const auto underWay = std::exchange(opening_, std::nullopt);
  if (!ended_) owner_.changed();
  underWay->complete();
}

}  // namespace ui
