#include "providers/chat/outbox.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr kit::Duration patience = 15s;
constexpr int mostDrops = 2;

}  // namespace

Outbox::Entries::const_iterator Outbox::find(const QString& id) const {
  return std::ranges::find(entries_, id, &Entry::id);
}

void Outbox::add(const QString& id, kit::Json payload) {
  entries_.push_back({id, std::move(payload)});
  sendWaiting();
}

void Outbox::remove(const QString& id) {
  std::erase_if(entries_, [&](const Entry& entry) { return entry.id == id; });
}

QStringList Outbox::waiting() const {
  QStringList ids;
  for (const auto& entry : entries_)
    if (entry.stage == Stage::waits) ids += entry.id;
  return ids;
}

void Outbox::flush() {
  heldBack_ = false;
  sendWaiting();
}

void Outbox::holdBack() {
  // What the service hangs up on, as on a text that is too long, would end every other line, too.
  // It takes one message after the other: only the first can be the cause.
  const auto suspect = std::ranges::find(entries_, Stage::sent, &Entry::stage);
  const bool isCause = suspect != entries_.end() && ++suspect->drops == mostDrops;
  const QString cause = isCause ? suspect->id : QString();
  for (auto& entry : entries_)
    if (entry.stage == Stage::sent) setStage(entry.id, Stage::waits);
  if (isCause) rest(cause);
  heldBack_ = std::ranges::any_of(entries_, [](const auto& e) { return e.stage == Stage::waits; });
  if (isCause) events_.unanswered(cause);
}

void Outbox::rest(const QString& id) { setStage(id, Stage::rests); }

void Outbox::tryAgain(const QString& id) {
  setStage(id, Stage::waits);
  for (auto& entry : entries_)
    if (entry.id == id) entry.drops = 0;
  sendWaiting();
}

void Outbox::setStage(const QString& id, Stage stage) {
  const auto entry = std::ranges::find(entries_, id, &Entry::id);
  if (entry == entries_.end()) return;
  entry->stage = stage;
  entry->timeout.cancel();
}

void Outbox::sendWaiting() {
  if (heldBack_) return;
  for (auto& entry : entries_) {
    if (entry.stage != Stage::waits) continue;
    if (!events_.transmit(entry.payload)) return;
    entry.stage = Stage::sent;
    entry.timeout =
        clock_->after(patience, [this, id = entry.id] { events_.unanswered(QString(id)); });
  }
}

}  // namespace providers
