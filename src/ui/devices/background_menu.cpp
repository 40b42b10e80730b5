#include "ui/devices/background_menu.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/account/plan_limits.h"
#include "providers/devices/camera_background.h"
#include "providers/joining/pre_meeting_preferences.h"
#include "services/media/background_effect_client.h"
#include "services/media/own_background.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;
using Type = data::BackgroundEffectType;

struct Preset {
  const char* id;
  const char* name;  // as it is stored
  QString (Texts::*label)() const;

  QString asset() const { return u"assets/images/backgrounds/"_s + QLatin1String(id) + u".jpg"_s; }
};

constexpr Preset presets[] = {
    {"glass_warm", "Warm Glass", &Texts::room_bgPresetGlassWarm},
    {"glass_reeded", "Reeded Glass", &Texts::room_bgPresetGlassReeded},
    {"glass_frost", "Frosted Glass", &Texts::room_bgPresetGlassFrost},
    {"executive_office", "Executive Office", &Texts::room_bgPresetExecutiveOffice},
    {"conference_room", "Conference Room", &Texts::room_bgPresetConferenceRoom},
    {"tech_office", "Tech Office", &Texts::room_bgPresetTechOffice},
    {"home_office", "Home Office", &Texts::room_bgPresetHomeOffice},
    {"library", "Library", &Texts::room_bgPresetLibrary},
    {"urban_loft", "Urban Loft", &Texts::room_bgPresetUrbanLoft},
    {"living_room", "Living Room", &Texts::room_bgPresetLivingRoom},
    {"beach_house", "Beach House", &Texts::room_bgPresetBeachHouse},
    {"tropical_garden", "Tropical Garden", &Texts::room_bgPresetTropicalGarden},
    {"mountain_lake", "Mountain Lake", &Texts::room_bgPresetMountainLake}};

// The tiles before the presets.
enum Tile { None, Blur, Own, FirstPreset };

QVariantMap tile(const QString& text, const QString& icon, const QUrl& picture = {}) {
  return {{u"text"_s, text}, {u"icon"_s, icon}, {u"picture"_s, picture}};
}

}  // namespace

void BackgroundMenu::start() {
  follow(providers::preMeetingPreferencesProvider, [this](const auto&) { draw(); });
  follow(providers::planAllowsVirtualBackgroundProvider, [this](bool) { draw(); });
}

bool BackgroundMenu::isOffered() const {
  return container().read(services::backgroundEffectServiceProvider)->isSupported() &&
         container().read(providers::backgroundsOfferedProvider);
}

void BackgroundMenu::draw() {
  const auto texts = l10n::texts();
  const auto effect = container().read(providers::preMeetingPreferencesProvider).backgroundEffect;
  const bool isOwn = effect.type == Type::customImage && effect.filePath;
  QVariantList tiles{tile(texts.room_backgroundNone(), u"prohibit"_s),
                     tile(texts.room_backgroundBlur(), u"drop-half"_s),
                     tile(texts.room_bgCustomTile(), u"image"_s,
                          isOwn ? QUrl::fromLocalFile(*effect.filePath) : QUrl())};
  for (const Preset& preset : presets)
    tiles += tile((texts.*preset.label)(), {}, QUrl(u"qrc:/"_s + preset.asset()));
  // Whoever has one from before goes on hiding his room.
  if (!container().read(providers::planAllowsVirtualBackgroundProvider)) tiles.resize(Own);
  if (std::exchange(tiles_, tiles) != tiles) Q_EMIT tilesChanged();
  Q_EMIT changed();
}

int BackgroundMenu::chosen() const {
  const auto effect = container().read(providers::preMeetingPreferencesProvider).backgroundEffect;
  if (effect.type == Type::none) return None;
  if (effect.type == Type::blur) return Blur;
  const auto found = std::ranges::find(presets, effect.assetPath, &Preset::asset);
  const auto tile = effect.type == Type::customImage ? Own : FirstPreset + (found - presets);
  return tile < tiles_.size() ? static_cast<int>(tile) : -1;
}

bool BackgroundMenu::choose(int tile) {
  if (tile == Own) return false;
  if (tile == None) apply({});
  if (tile == Blur) apply(data::BackgroundEffect::blurred());
  if (tile < FirstPreset) return true;
  const Preset& preset = presets[tile - FirstPreset];
  apply({.type = Type::presetImage,
         .assetPath = preset.asset(),
         .displayName = QString::fromLatin1(preset.name)});
  return true;
}

void BackgroundMenu::apply(data::BackgroundEffect effect) {
  kit::spawn(container().read(providers::cameraBackgroundProvider)->setBackgroundEffect(effect),
             u"[background] a choice"_s);
}

void BackgroundMenu::chooseOwn(const QUrl& file) {
  if (!reading_) kit::spawn(read(file.toLocalFile()), u"[background] an own picture"_s);
}

kit::Task<> BackgroundMenu::read(QString path) {
  const auto open = life();
  reading_ = true;
  Q_EMIT changed();
  const auto kept = co_await kit::arrival(services::keepOwnBackground(path));
  if (!open) co_return;
  reading_ = false;
  Q_EMIT changed();
  if (kept && *kept)
    apply(**kept);
  else
    showAppToast(l10n::texts().room_bgEffectUnavailable());
}

}  // namespace ui
