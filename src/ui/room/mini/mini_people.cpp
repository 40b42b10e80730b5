#include "mini_people.h"
#include "providers/rights/person_facts.h"

#include <algorithm>

namespace ui {

void MiniPeople::listen(const room_layout::People& people) {
  QStringList speaking;
  for (const auto& person : people)
    if (providers::showAsSpeaking(person)) speaking += person.identity;
  if (speaking == speaking_) return;
  speaking_ = speaking;
  for (const auto& identity : speaking) {
    heard_.removeOne(identity);
    heard_.prepend(identity);
  }
}

QList<int> MiniPeople::choose(const room_layout::People& people, const QList<int>& visible) const {
  const auto rank = [&](int i) -> qsizetype {
    if (people[i].isLocal) return -1;
    const auto position = heard_.indexOf(people[i].identity);
    return position < 0 ? heard_.size() : position;
  };
  QList<int> chosen = visible;
  std::ranges::stable_sort(chosen, {}, rank);
  return chosen.first(std::min<qsizetype>(chosen.size(), mostMiniTiles));
}

QList<QRectF> placeMiniTiles(int count, QSizeF stage) {
  constexpr qreal margin = 10, gap = 8, widest = 0.68, aspect = 16.0 / 9;
  if (count == 0) return {};
  const qreal free = (stage.height() - 2 * margin - (count - 1) * gap) / count;
  const qreal width = std::max(0.0, std::min(widest * stage.width(), free * aspect));
  const QSizeF tile(width, width / aspect);
  const qreal all = count * tile.height() + (count - 1) * gap;
  QList<QRectF> places;
  for (int i = 0; i < count; ++i)
    places += QRectF({(stage.width() - tile.width()) / 2,
                      (stage.height() - all) / 2 + i * (tile.height() + gap)},
                     tile);
  return places;
}

}  // namespace ui
