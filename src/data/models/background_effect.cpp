#include "data/models/background_effect.h"

#include "data/record.h"

namespace data {
namespace {

// A kind that this version does not know is no effect.
BackgroundEffectType readType(const kit::Json* value) {
  if (!value) return BackgroundEffectType::none;
  if (!value->is_string()) detail::failType("type", "a text");
  for (const auto type : {BackgroundEffectType::blur, BackgroundEffectType::presetImage,
                          BackgroundEffectType::customImage})
    if (value->get_ref<const std::string&>() == wireName(type)) return type;
  return BackgroundEffectType::none;
}

using E = BackgroundEffect;
constexpr Field<E> effectFields[] = {
    readBy<&E::type, readType>,      field<&E::blurRadius>,        field<&E::assetPath>.orNull(),
    field<&E::displayName>.orNull(), field<&E::filePath>.orNull(), field<&E::previewBytes>,
};

}  // namespace

BackgroundEffect BackgroundEffect::fromJson(const kit::Json& json) {
  return readRecord(json, effectFields);
}
kit::Json BackgroundEffect::toJson() const { return writeRecord(*this, effectFields); }

BackgroundEffect BackgroundEffect::fromEncoded(const std::optional<QString>& text) {
  try {
    const auto json = kit::parseJson(text.value_or(QString()));
    return json ? fromJson(*json) : BackgroundEffect();
  } catch (const RecordError&) {
    return {};
  }
}
QString BackgroundEffect::encode() const { return kit::toJsonText(toJson()); }

const kit::Cell<int> backgroundEffectFailuresProvider{"backgroundEffectFailures", 0};

}  // namespace data
