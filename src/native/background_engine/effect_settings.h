// One background effect as the engine understands it.
#pragma once

#include <QVariantMap>

#include <string>

namespace native {

enum class EffectKind { None = 0, Blur = 1, PresetImage = 2, CustomImage = 3 };

struct EffectSettings {
  EffectKind kind = EffectKind::None;
  float blurRadius = 12.0f;
  std::string presetName;
  std::string filePath;

  bool operator==(const EffectSettings&) const = default;
};

// Reads the application's description: "type", "blurRadius", "assetPath", "filePath".
EffectSettings parseEffectSettings(const QVariantMap& effect);

}  // namespace native
