#include "screen_choice.h"

#include <algorithm>

namespace ui {

std::optional<QString> findAgain(const ScreenChoice& choice,
                                 const std::vector<media::ScreenSource>& present) {
  using media::ScreenSource;
  const ScreenSource& chosen = choice.source;
  if (std::ranges::find(present, chosen.id, &ScreenSource::id) != present.end()) return chosen.id;

  const bool isOnlyScreen = chosen.kind == ScreenSource::Kind::screen && present.size() == 1;
  for (const ScreenSource& source : present)
    if (!choice.others.contains(source.id) && (isOnlyScreen || source.title == chosen.title))
      return source.id;
  return std::nullopt;
}

}  // namespace ui
