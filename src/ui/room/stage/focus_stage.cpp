#include "focus_stage.h"

#include <algorithm>

#include "providers/choices/gallery_page_size.h"
#include "ui/room/layout/gallery.h"

namespace ui {
namespace {

using room_layout::StageKind, room_layout::StageParts, room_layout::StageShape;

constexpr qreal bannerHeight = 40;

StageParts partsOf(const FocusStage::Options& options) {
  switch (options.kind) {
    case StageKind::whiteboard:
      return {.banner = bannerHeight, .tools = options.tools};
    case StageKind::sharedMedia:
      return {.banner = bannerHeight};
    case StageKind::presentation:
      // In a wide window the sharer's name stands on the picture.
      return {.banner = options.stage.wide ? 0 : bannerHeight,
              .canCollapse = true,
              .largeStrip = options.largeStrip};
    case StageKind::speaker:
    case StageKind::gallery:
      break;
  }
  return {.canCollapse = true};
}

// The pinned people share the large area as a small gallery.
QList<room_layout::PlacedPerson> placeMain(const QList<bool>& isLocal, QSizeF size, bool wide) {
  const StageShape shape{size, wide};
  const auto count = static_cast<int>(isLocal.size());
  const auto small = smallMeetingFor(count, shape);
  if (small != room_layout::SmallMeeting::none) return placeSmallMeeting(small, isLocal, size);
  return placePage(count, 1, pageGridFor(count, count, shape), shape);
}

}  // namespace

void FocusStage::listen(const People& people) {
  const auto speaking = std::ranges::find_if(people, &room_layout::GalleryPerson::speaks);
  if (speaking != people.end()) lastSpeaker_ = speaking->sid;
}

QList<int> FocusStage::chooseMain(const People& people, const Options& options) const {
  if (options.kind != StageKind::speaker || people.isEmpty()) return {};
  const int most = providers::GalleryPageSize::optionsFor(options.stage.wide).last();
  if (!options.pinned.isEmpty())
    return options.pinned.first(std::min<qsizetype>(options.pinned.size(), most));
  const auto found = std::ranges::find(people, lastSpeaker_, &room_layout::GalleryPerson::sid);
  return {found == people.end() ? 0 : static_cast<int>(found - people.begin())};
}

StagePlan FocusStage::arrange(const People& people, const Options& options) {
  listen(people);
  const QList<int> main = chooseMain(people, options);
  QList<int> others;
  for (int i = 0; i < people.size(); ++i)
    if (!main.contains(i)) others += i;

  StageParts parts = partsOf(options);
  parts.people = static_cast<int>(others.size());
  parts.collapsed = parts.canCollapse && collapsed_;
  StagePlan plan{.frame = frameStage(options.stage, parts)};

  QList<bool> isLocal;
  for (const int i : main) isLocal += people[i].isLocal;
  if (!main.isEmpty()) {
    const auto placed = placeMain(isLocal, plan.frame.main.size(), options.stage.wide);
    for (int i = 0; i < placed.size(); ++i)
      plan.people += {.index = main[i],
                      .area = placed[i].area.translated(plan.frame.main.topLeft()),
                      .floats = placed[i].floats,
                      .pinned = people[main[i]].pinned};
  }

  const auto& strip = plan.frame.strip;
  offset_ = std::clamp(offset_, 0.0, strip.reach());
  const auto [first, last] = strip.shownAt(offset_);
  for (int i = first; i < last; ++i)
    plan.people += {.index = others[i], .area = strip.tile(i), .scrolls = strip.reach() > 0};
  return plan;
}

}  // namespace ui
