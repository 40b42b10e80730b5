#include "ui/room/layout/gallery_order.h"

#include <algorithm>
#include <numeric>

#include <QHash>

using namespace std::chrono_literals;

namespace room_layout {

QList<int> GalleryOrder::arrange(const QList<GalleryPerson>& people) const {
  QHash<QString, int> places;
  for (int i = 0; i < kept_.size(); ++i) places.insert(kept_[i], i);
  const auto newcomer = static_cast<int>(kept_.size());

  QList<int> order(people.size());
  std::iota(order.begin(), order.end(), 0);
  std::ranges::stable_sort(order, {}, [&](int i) {
    return std::pair(!people[i].pinned, places.value(people[i].sid, newcomer));
  });
  return order;
}

kit::Duration GalleryOrder::waitFor(const Waiting& speaker, kit::Duration now) const {
  kit::Duration wait = 0s;
  const auto after = [&](std::optional<kit::Duration> event, kit::Duration calm) {
    if (event) wait = std::max(wait, calm - (now - *event));
  };
  after(speaker.since, 900ms);
  after(moved_, 3s);
  after(pageTurned_, 2s);
  return wait;
}

std::optional<kit::Duration> GalleryOrder::bringSpeaker(const QList<GalleryPerson>& people,
                                                        int page, int pageSize, kit::Duration now) {
  auto order = arrange(people);
  const auto start = std::min<qsizetype>(qsizetype{page} * pageSize, order.size());
  const auto end = std::min<qsizetype>(start + pageSize, order.size());
  const auto first = order.begin() + start, last = order.begin() + end;
  const auto speaks = [&](int i) { return people[i].speaks && !people[i].isLocal; };

  const auto speaker = std::ranges::find_if(order, speaks);
  if (order.size() <= pageSize || speaker == order.end() || std::any_of(first, last, speaks)) {
    waiting_.reset();
    return std::nullopt;
  }
  const QString& sid = people[*speaker].sid;
  if (!waiting_ || waiting_->sid != sid) {
    waiting_ = Waiting{sid, now};
    return 900ms;
  }
  if (const auto wait = waitFor(*waiting_, now); wait > 0s) return wait;

  const auto givesWay = [&](int i) {
    return !people[i].isLocal && !people[i].speaks && !people[i].pinned && !people[i].held;
  };
  const auto displaced =
      std::find_if(std::reverse_iterator(last), std::reverse_iterator(first), givesWay);
  if (displaced == std::reverse_iterator(first)) return std::nullopt;

  std::iter_swap(speaker, displaced);
  kept_.clear();
  for (const int i : order) kept_ += people[i].sid;
  waiting_.reset();
  moved_ = now;
  return std::nullopt;
}

}  // namespace room_layout
