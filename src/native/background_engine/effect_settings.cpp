/*
 * Translates the application's effect map into EffectSettings without reporting errors: an unknown
 * type becomes None, and a radius that isn't a number keeps its default.
 */
#include "native/background_engine/effect_settings.h"

#include "native/channel/channel_reply.h"

#include <algorithm>

namespace native {
namespace {

EffectKind kindNamed(const std::string& type) {
  if (type == "blur") return EffectKind::Blur;
  if (type == "presetImage") return EffectKind::PresetImage;
  if (type == "customImage") return EffectKind::CustomImage;
  return EffectKind::None;
}

// "assets/backgrounds/Aurora.PNG" is the preset "aurora".
std::string presetNameOf(std::string path) {
  // The folder goes first, so that a dot in its name isn't taken for the start of the extension.
  const std::size_t folderEnd = path.find_last_of("\\/");
  if (folderEnd != std::string::npos) path.erase(0, folderEnd + 1);
  const std::size_t dot = path.rfind('.');
  if (dot != std::string::npos) path.erase(dot);
  std::ranges::transform(path, path.begin(), [](char c) {
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
  });
  return path.empty() ? "sunrise" : path;
}

}  // namespace

EffectSettings parseEffectSettings(const QVariantMap& effect) {
  EffectSettings settings;
  settings.kind = kindNamed(textOf(effect, "type"));
  const QVariant radius = effect.value(QStringLiteral("blurRadius"));
  // Text isn't converted: a radius of "20" leaves the default of 12.
  if (radius.typeId() == QMetaType::Double || radius.typeId() == QMetaType::Int)
    settings.blurRadius = radius.toFloat();

  const std::string filePath = textOf(effect, "filePath");
  if (settings.kind == EffectKind::PresetImage) {
    const std::string assetPath = textOf(effect, "assetPath");
    settings.presetName = presetNameOf(assetPath.empty() ? filePath : assetPath);
    // A preset that comes with a file is shown as a custom image; presetName is filled all the
    // same.
    if (!filePath.empty()) settings.kind = EffectKind::CustomImage;
  }
  if (settings.kind == EffectKind::CustomImage) settings.filePath = filePath;
  return settings;
}

}  // namespace native
