// The camera background that the user chose.
#pragma once

#include <optional>

#include "data/wire_value.h"
#include "kit/state/news.h"

namespace data {

enum class BackgroundEffectType { none, blur, presetImage, customImage };
constexpr std::array<std::string_view, 4> wireNames(BackgroundEffectType) {
  return {"none", "blur", "presetImage", "customImage"};
}

struct BackgroundEffect {
  BackgroundEffectType type = BackgroundEffectType::none;
  std::int64_t blurRadius = 12;
  std::optional<QString> assetPath;  // of a built-in picture
  std::optional<QString> displayName;
  std::optional<QString> filePath;         // of a picture on disk
  std::optional<QByteArray> previewBytes;  // shows the picture before the file is used

  static BackgroundEffect blurred();
  static BackgroundEffect fromJson(const kit::Json& json);
  kit::Json toJson() const;

  // As stored on the device; a damaged text is no effect.
  static BackgroundEffect fromEncoded(const std::optional<QString>& text);
  QString encode() const;

  friend bool operator==(const BackgroundEffect&, const BackgroundEffect&) = default;
};

// Counts the effects that could not be applied; whoever reports one adds 1.
extern const kit::Cell<kit::News<>> backgroundEffectFailuresProvider;

}  // namespace data
