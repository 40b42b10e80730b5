// Who stands where in a gallery of several pages: a calm order in which somebody who speaks on
// another page comes to the one that is shown.
#pragma once

#include <optional>

#include <QStringList>

#include "kit/clock.h"

namespace room_layout {

struct GalleryPerson {
  QString sid;
  bool isLocal = false;
  bool speaks = false;
  bool pinned = false;
  bool held = false;  // gives way to nobody
};

class GalleryOrder {
 public:
  // The positions of the people in the order of their tiles: pinned ones first.
  QList<int> arrange(const QList<GalleryPerson>& people) const;

  // Moves a speaker to the page when it is time. Answers when to ask again, if nothing else
  // happens. `now` is a clock's monotonic time.
  std::optional<kit::Duration> bringSpeaker(const QList<GalleryPerson>& people, int page,
                                            int pageSize, kit::Duration now);

  void pageTurned(kit::Duration now) { pageTurned_ = now; }
  void forgetSpeaker() { waiting_.reset(); }

 private:
  struct Waiting {
    QString sid;
    kit::Duration since;
  };
  kit::Duration waitFor(const Waiting& speaker, kit::Duration now) const;

  QStringList kept_;
  std::optional<Waiting> waiting_;
  std::optional<kit::Duration> moved_;
  std::optional<kit::Duration> pageTurned_;
};

}  // namespace room_layout
