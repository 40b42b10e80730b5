// What the user chose to share, and finding it again when sharing starts.
#pragma once

#include <QStringList>

#include "media/media_types.h"

namespace ui {

struct ScreenChoice {
  media::ScreenSource source;
  QStringList others;  // the ids that were offered beside it
};

// The id that the chosen source has by now; none when it is gone. Its id may have changed, but what
// the user saw and did not choose is never taken for it.
std::optional<QString> findAgain(const ScreenChoice& choice,
                                 const std::vector<media::ScreenSource>& present);

}  // namespace ui
