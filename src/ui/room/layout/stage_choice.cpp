#include "ui/room/layout/stage_choice.h"

#include <algorithm>

#include "providers/rights/person_facts.h"
#include "ui/room/layout/person.h"

namespace room_layout {
StageKind chooseStage(const StageFacts& facts) {
  if (facts.whiteboardIsOpen) return StageKind::whiteboard;
  if (facts.screenIsShared) return StageKind::presentation;
  if (facts.mediaIsShared) return StageKind::sharedMedia;
  return facts.speakerView ? StageKind::speaker : StageKind::gallery;
}

const media::Participant* activeScreenSharer(const People& people,
                                             const std::optional<QString>& preferredIdentity) {
  const media::Participant* first = nullptr;
  for (const auto& person : people) {
    if (!providers::sharesScreen(person)) continue;
    if (!preferredIdentity || person.identity == *preferredIdentity) return &person;
    if (!first) first = &person;
  }
  return first;
}

QList<int> visibleUnderViewPrefs(const People& people, const providers::RoomViewPrefs& view,
                                 const std::optional<QString>& preferredSharer) {
  const auto* const sharer = activeScreenSharer(people, preferredSharer);
  const auto stays = [&](const media::Participant& person) {
    if (&person == sharer || view.isPinned(person.identity)) return true;
    if (view.hideSelfView && person.isLocal) return false;
    return !view.hideNonVideo || hasLiveVideo(person) || person.isPhone();
  };
  QList<int> everybody, visible;
  for (int i = 0; i < static_cast<int>(people.size()); ++i) {
    everybody += i;
    if (stays(people[i])) visible += i;
  }
  return visible.isEmpty() ? everybody : visible;
}

}  // namespace room_layout
