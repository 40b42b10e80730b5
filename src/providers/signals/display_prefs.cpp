#include "providers/signals/display_prefs.h"

#include "data/record.h"
#include "storage/storage_service.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using data::lenient;

template <typename Prefs>
struct Stored;

template <>
struct Stored<DisplayPrefs> {
  static inline const QString key = u"display_prefs"_s;
  static constexpr data::Field<DisplayPrefs> fields[] = {
      lenient<&DisplayPrefs::showChatPreviews>, lenient<&DisplayPrefs::showReactions>,
      lenient<&DisplayPrefs::reactionsAboveToolbar>, lenient<&DisplayPrefs::animateEmojis>,
      lenient<&DisplayPrefs::handRaiseChime>};
};

template <>
struct Stored<ScreenSharePrefs> {
  static inline const QString key = u"screen_share_prefs"_s;
  static constexpr data::Field<ScreenSharePrefs> fields[] = {
      lenient<&ScreenSharePrefs::enterFullscreenOnView>, lenient<&ScreenSharePrefs::scaleToFit>,
      lenient<&ScreenSharePrefs::sideBySide>, lenient<&ScreenSharePrefs::preferWindowShare>};
};

QString pageSizeKey(bool wide) {
  return wide ? u"gallery_page_size"_s : u"gallery_page_size_narrow"_s;
}

std::optional<int> numberIn(const std::optional<QString>& text) {
  bool isNumber = false;
  const int number = text ? text->toInt(&isNumber) : 0;
  return isNumber ? std::optional(number) : std::nullopt;
}

}  // namespace

template <typename Prefs>
Prefs SwitchesNotifier<Prefs>::build() {
  const auto storage = this->ref().read(services::storageServiceProvider);
  const auto stored = kit::parseJson(storage->getString(Stored<Prefs>::key).value_or(QString()));
  const bool isRecord = stored && stored->is_object();
  return isRecord ? data::readRecord(*stored, Stored<Prefs>::fields) : Prefs();
}

template <typename Prefs>
void SwitchesNotifier<Prefs>::set(Switch one, bool on) {
  Prefs next = this->state();
  next.*one = on;
  this->setState(next);
  const auto storage = this->ref().read(services::storageServiceProvider);
  storage->setString(Stored<Prefs>::key,
                     kit::toJsonText(data::writeRecord(next, Stored<Prefs>::fields)));
}

template class SwitchesNotifier<DisplayPrefs>;
template class SwitchesNotifier<ScreenSharePrefs>;

// --- Gallery pages ---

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

// --- The present room ---

void RoomViewPrefsNotifier::togglePin(const QString& identity) {
  auto next = state();
  if (next.pinnedIdentities.removeAll(identity) == 0) next.pinnedIdentities += identity;
  setState(std::move(next));
}

void RoomViewPrefsNotifier::unpin(const QString& identity) {
  auto next = state();
  next.pinnedIdentities.removeAll(identity);
  setState(std::move(next));
}

void RoomViewPrefsNotifier::clearPin() {
  auto next = state();
  next.pinnedIdentities.clear();
  setState(std::move(next));
}

void RoomViewPrefsNotifier::toggleHideSelfView() {
  auto next = state();
  next.hideSelfView = !next.hideSelfView;
  setState(std::move(next));
}

void RoomViewPrefsNotifier::toggleHideNonVideo() {
  auto next = state();
  next.hideNonVideo = !next.hideNonVideo;
  setState(std::move(next));
}

void RoomViewPrefsNotifier::toggleFit(const QString& identity) {
  auto next = state();
  if (!next.flippedFitIdentities.remove(identity)) next.flippedFitIdentities.insert(identity);
  setState(std::move(next));
}

const kit::NotifierProvider<SwitchesNotifier<DisplayPrefs>> displayPrefsProvider{"displayPrefs"};
const kit::NotifierProvider<SwitchesNotifier<ScreenSharePrefs>> screenSharePrefsProvider{
    "screenSharePrefs"};
const kit::NotifierProvider<GalleryPageSizeNotifier> galleryPageSizeProvider{"galleryPageSize"};
const kit::NotifierProvider<RoomViewPrefsNotifier> roomViewPrefsProvider{"roomViewPrefs"};
const kit::Cell<int> roomTrackRevisionProvider{"roomTrackRevision", 0};
const kit::Cell<int> roomPermissionRevisionProvider{"roomPermissionRevision", 0};

}  // namespace providers
