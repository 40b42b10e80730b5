#include "providers/chat/outbox.h"

#include <algorithm>

using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr kit::Duration patience = 15s;
constexpr kit::Duration longestWay = 1s;  // there and back, on a line that works
constexpr int mostDrops = 2;

}  // namespace

Outbox::Entries::const_iterator Outbox::find(const QString& id) const {
  return std::ranges::find(entries_, id, &Entry::id);
}

Outbox::Entry* Outbox::entry(const QString& id) {
  const auto found = std::ranges::find(entries_, id, &Entry::id);
  return found == entries_.end() ? nullptr : &*found;
}

// Whatever waits is the newest of its id.
void Outbox::Entry::setStage(Stage next) {
  if (next == Stage::waits && newer) {
    letter = *std::exchange(newer, std::nullopt);
    drops = 0;
  }
  stage = next;
  timeout.cancel();
}

void Outbox::add(const QString& id, Letter letter) {
  if (auto* const known = entry(id)) {
    known->newer = std::move(letter);
    if (known->stage != Stage::sent) known->setStage(Stage::waits);
  } else {
    entries_.push_back({id, std::move(letter)});
  }
  sendWaiting();
}

void Outbox::remove(const QString& id) {
  std::erase_if(entries_, [&](const Entry& entry) { return entry.id == id; });
}

void Outbox::answered(const QString& id) {
  auto* const known = entry(id);
  if (!known || known->stage != Stage::sent) return;
  if (!known->newer) return remove(id);
  known->setStage(Stage::waits);
  sendWaiting();
}

const Outbox::Letter* Outbox::newest(const QString& id) const {
  const auto known = find(id);
  if (known == entries_.end()) return nullptr;
  return known->newer ? &*known->newer : &known->letter;
}

QStringList Outbox::unsent() const {
  QStringList ids;
  for (const auto& entry : entries_)
    if (entry.stage != Stage::sent || clock_->monotonic() - entry.sentAt > longestWay)
      ids += entry.id;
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
    if (entry.stage == Stage::sent) entry.setStage(Stage::waits);
  if (isCause) rest(cause);
  heldBack_ = std::ranges::any_of(entries_, [](const auto& e) { return e.stage == Stage::waits; });
  if (isCause) events_.unanswered(cause);
}

void Outbox::rest(const QString& id) {
  if (auto* const known = entry(id)) known->setStage(Stage::rests);
}

void Outbox::tryAgain(const QString& id) {
  if (auto* const known = entry(id)) {
    known->setStage(Stage::waits);
    known->drops = 0;
  }
  sendWaiting();
}

void Outbox::sendWaiting() {
  if (heldBack_) return;
  for (auto& entry : entries_) {
    if (entry.stage != Stage::waits) continue;
    if (!events_.transmit(entry.letter)) return;
    entry.stage = Stage::sent;
    entry.sentAt = clock_->monotonic();
    entry.timeout =
        clock_->after(patience, [this, id = entry.id] { events_.unanswered(QString(id)); });
  }
}

}  // namespace providers
