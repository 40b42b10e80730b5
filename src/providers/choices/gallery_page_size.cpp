#include "providers/choices/gallery_page_size.h"

#include "storage/storage_service.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

QString pageSizeKey(bool wide) {
  return wide ? u"gallery_page_size"_s : u"gallery_page_size_narrow"_s;
}

std::optional<int> numberIn(const std::optional<QString>& text) {
  bool isNumber = false;
  const int number = text ? text->toInt(&isNumber) : 0;
  return isNumber ? std::optional(number) : std::nullopt;
}

}  // namespace

QList<int> GalleryPageSize::optionsFor(bool wide) {
  return wide ? QList<int>{9, 16, 30, 42, 49} : QList<int>{4, 9};
}

int GalleryPageSize::sanitizeFor(std::optional<int> value, bool wide) {
  const auto options = optionsFor(wide);
  return value && options.contains(*value) ? *value : options.front();
}

GalleryPageSizes GalleryPageSizeNotifier::build() {
  const auto storage = ref().read(services::storageServiceProvider);
  const auto stored = [&](bool wide) {
    return GalleryPageSize::sanitizeFor(numberIn(storage->getString(pageSizeKey(wide))), wide);
  };
  return {.narrow = stored(false), .wide = stored(true)};
}

void GalleryPageSizeNotifier::set(int value, bool wide) {
  value = GalleryPageSize::sanitizeFor(value, wide);
  auto next = state();
  (wide ? next.wide : next.narrow) = value;
  setState(next);
  const auto storage = ref().read(services::storageServiceProvider);
  storage->setString(pageSizeKey(wide), QString::number(value));
}

const kit::NotifierProvider<GalleryPageSizeNotifier> galleryPageSizeProvider{"galleryPageSize"};

}  // namespace providers
