#include "ui/choices/gallery_page_size_model.h"

#include "providers/choices/gallery_page_size.h"

using namespace Qt::StringLiterals;
using providers::GalleryPageSize;

namespace ui {

void GalleryPageSizeModel::start() {
  follow(providers::galleryPageSizeProvider, [this](const auto&) { Q_EMIT changed(); });
}

QVariantList GalleryPageSizeModel::options() const {
  QVariantList texts;
  for (const int size : GalleryPageSize::optionsFor(wide_)) texts += QString::number(size);
  return texts;
}

int GalleryPageSizeModel::chosen() const {
  const auto sizes = container().read(providers::galleryPageSizeProvider);
  const int size = GalleryPageSize::sanitizeFor(wide_ ? sizes.wide : sizes.narrow, wide_);
  return static_cast<int>(GalleryPageSize::optionsFor(wide_).indexOf(size));
}

void GalleryPageSizeModel::choose(int index) {
  const auto sizes = GalleryPageSize::optionsFor(wide_);
  if (index >= 0 && index < sizes.size())
    container().holder(providers::galleryPageSizeProvider)->set(sizes[index], wide_);
}

}  // namespace ui
