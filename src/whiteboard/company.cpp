#include "whiteboard/company.h"

#include <algorithm>

namespace whiteboard {
namespace {

using namespace std::chrono_literals;

constexpr kit::Duration silence = 5s;
// A person draws one stroke at a time; the next one may begin before the last is committed.
constexpr int previewsOfOne = 8;

}  // namespace

bool WbCompany::take(const kit::Json& packet, const Sender& sender, kit::Duration now) {
  if (const auto live = WbLivePacket::fromJson(packet)) return draw(*live, sender, now);
  const auto cursor = WbCursorPacket::fromJson(packet);
  if (!cursor) return false;
  if (!cursor->at) return cursors_.remove(sender.identity) > 0;
  cursors_[sender.identity] = {sender.identity, sender.name, *cursor->at, cursor->drawing, now};
  return true;
}

bool WbCompany::draw(const WbLivePacket& packet, const Sender& sender, kit::Duration now) {
  if (packet.done || packet.stroke.points.isEmpty()) return false;
  auto preview = previews_.find(packet.id);
  if (preview == previews_.end()) {
    const auto ofSender = [&](const WbOp& op) { return op.by == sender.identity; };
    if (std::ranges::count_if(previews_, ofSender) >= previewsOfOne) return false;
    preview = previews_.insert(packet.id, {packet.id, sender.identity, 0, packet.stroke});
  } else {
    // Somebody else's stroke, or points that came before.
    if (preview->by != sender.identity || packet.from < next_[packet.id]) return false;
    auto& points = std::get<WbStroke>(preview->what).points;
    if (points.size() + packet.stroke.points.size() > Limits::strokePoints) return false;
    points += packet.stroke.points;
  }
  next_[packet.id] = packet.from + packet.stroke.points.size();
  cursors_[sender.identity] = {sender.identity, sender.name, packet.stroke.points.last(), true,
                               now};
  return true;
}

bool WbCompany::committed(const WbOp& op) {
  const auto preview = previews_.constFind(op.id);
  if (preview == previews_.cend() || preview->by != op.by) return false;
  previews_.erase(preview);
  next_.remove(op.id);
  return true;
}

bool WbCompany::left(const QString& identity) {
  const auto before = previews_.size() + cursors_.size();
  cursors_.remove(identity);
  removePreviews([&](const WbOp& op) { return op.by == identity; });
  return previews_.size() + cursors_.size() != before;
}

bool WbCompany::reap(kit::Duration now) {
  const auto before = previews_.size() + cursors_.size();
  cursors_.removeIf([&](auto entry) { return now - entry.value().heard > silence; });
  removePreviews([&](const WbOp& op) { return !cursors_.contains(op.by); });
  return previews_.size() + cursors_.size() != before;
}

void WbCompany::removePreviews(const std::function<bool(const WbOp&)>& which) {
  previews_.removeIf([&](auto entry) {
    if (!which(entry.value())) return false;
    next_.remove(entry.key());
    return true;
  });
}

void WbCompany::clear() { *this = {}; }

}  // namespace whiteboard
