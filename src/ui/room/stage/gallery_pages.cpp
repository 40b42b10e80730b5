#include "gallery_pages.h"

#include <algorithm>

namespace ui {
namespace {

using room_layout::StageShape;

QRectF withoutMargins(const StageShape& stage) {
  const QRectF all({}, stage.size);
  if (stage.isRow()) return all.adjusted(8, 8, -8, -8);
  return stage.wide ? all.adjusted(16, 6, -16, -16) : all.adjusted(4, 6, -4, -8);
}

}  // namespace

StagePlan GalleryPages::arrangeSmall(const People& people, room_layout::SmallMeeting kind,
                                     const QRectF& box) {
  const auto order = order_.arrange(people);
  QList<bool> isLocal;
  for (const int i : order) isLocal += people[i].isLocal;
  const auto placed = placeSmallMeeting(kind, isLocal, box.size());
  StagePlan plan;
  for (int i = 0; i < placed.size(); ++i)
    plan.people += {.index = order[i],
                    .area = placed[i].area.translated(box.topLeft()),
                    .floats = placed[i].floats,
                    .pinned = people[order[i]].pinned};
  page_ = 0;
  pages_ = 1;
  beside_.reset();
  order_.forgetSpeaker();
  return plan;
}

StagePlan GalleryPages::arrange(const People& people, const Options& options) {
  const auto count = static_cast<int>(people.size());
  const QRectF box = withoutMargins(options.stage);
  const StageShape inner{box.size(), options.stage.wide};
  const auto small = smallMeetingFor(count, inner, options.inRoom);
  if (small != room_layout::SmallMeeting::none) return arrangeSmall(people, small, box);

  grid_ = pageGridFor(count, options.pageSize, inner);
  pages_ = pageCount(count, grid_);
  page_ = std::min(page_, pages_ - 1);

  StagePlan plan{.page = page_, .pages = pages_};
  const auto order = order_.arrange(people);
  const auto add = [&](int page) {
    const int first = page * grid_.tiles();
    const int tiles = std::clamp(count - first, 0, grid_.tiles());
    const auto placed = placePage(tiles, pages_, grid_, inner);
    const QPointF corner = box.topLeft() + QPointF((page - page_) * options.stage.size.width(), 0);
    for (int i = 0; i < tiles; ++i) {
      const int index = order[first + i];
      plan.people += {.index = index,
                      .area = placed[i].area.translated(corner),
                      .pinned = people[index].pinned,
                      .inSight = page == page_};
    }
  };
  add(page_);
  if (plan.people.isEmpty()) return plan;
  // The same for all pages, also for one that is not full: who clicks twice turns two pages.
  const int middle = (grid_.rows - 1) / 2 * grid_.columns;
  plan.arrowsAt =
      box.top() + placePage(grid_.tiles(), pages_, grid_, inner)[middle].area.center().y();
  if (beside_ && *beside_ != page_ && *beside_ >= 0 && *beside_ < pages_) add(*beside_);
  return plan;
}

std::optional<kit::Duration> GalleryPages::followSpeaker(const People& people, kit::Duration now) {
  if (pages_ < 2) return std::nullopt;
  return order_.bringSpeaker(people, page_, grid_.tiles(), now);
}

void GalleryPages::turn(int by, kit::Duration now) {
  if (!canTurn(by)) return;
  beside_ = page_;
  page_ += by;
  order_.pageTurned(now);
}

}  // namespace ui
