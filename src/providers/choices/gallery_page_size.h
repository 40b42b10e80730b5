// How many people one page of the gallery shows, in a narrow window and in a wide one.
#pragma once

#include "kit/state/notifier.h"

namespace providers {

struct GalleryPageSizes {
  int narrow = 4;
  int wide = 9;
  friend bool operator==(const GalleryPageSizes&, const GalleryPageSizes&) = default;
};

struct GalleryPageSize {
  static QList<int> optionsFor(bool wide);
  // The layout's default in place of anything that is no option.
  static int sanitizeFor(std::optional<int> value, bool wide);
};

class GalleryPageSizeNotifier : public kit::Notifier<GalleryPageSizes> {
 public:
  void set(int value, bool wide);

 protected:
  GalleryPageSizes build() override;
};
extern const kit::NotifierProvider<GalleryPageSizeNotifier> galleryPageSizeProvider;

}  // namespace providers
