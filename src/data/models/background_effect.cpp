/*
 * Reads and writes a background effect as JSON, and as a single text through encode and
 * fromEncoded. The field table drives both directions, with readType handling the kind. fromJson
 * lets a malformed record fail, while fromEncoded falls back to the default effect.
 */
#include "data/models/background_effect.h"

#include "data/record.h"

namespace data {
namespace {

// A kind that this version does not know is no effect.
BackgroundEffectType readType(const kit::Json* value) {
  if (!value) return BackgroundEffectType::none;
  // This test must come before get_ref, which fails on a value that is not a string. A missing
  // kind is fine, one of the wrong type is not.
  if (!value->is_string()) detail::failType("type", "a text");
  for (const auto type : {BackgroundEffectType::blur, BackgroundEffectType::presetImage,
                          BackgroundEffectType::customImage})
    if (value->get_ref<const std::string&>() == wireName(type)) return type;
  return BackgroundEffectType::none;
}

using Effect = BackgroundEffect;
constexpr Field<Effect> effectFields[] = {
    readBy<&Effect::type, readType>,    field<&Effect::blurRadius>,
    field<&Effect::assetPath>.orNull(), field<&Effect::displayName>.orNull(),
    field<&Effect::filePath>.orNull(),  field<&Effect::previewBytes>,
};

}  // namespace

BackgroundEffect BackgroundEffect::blurred() {
  return {.type = BackgroundEffectType::blur, .displayName = QStringLiteral("Blur")};
}

BackgroundEffect BackgroundEffect::fromJson(const kit::Json& json) {
  return readRecord(json, effectFields);
}
kit::Json BackgroundEffect::toJson() const { return writeRecord(*this, effectFields); }

// No text, text that does not parse and a record with bad fields all end as the default effect.
BackgroundEffect BackgroundEffect::fromEncoded(const std::optional<QString>& text) {
  try {
    const auto json = kit::parseJson(text.value_or(QString()));
    return json ? fromJson(*json) : BackgroundEffect();
  } catch (const RecordError&) {
    return {};
  }
}
QString BackgroundEffect::encode() const { return kit::toJsonText(toJson()); }

const kit::Cell<kit::News<>> backgroundEffectFailuresProvider{
    "backgroundEffectFailures", {}, kit::Keep::always};

}  // namespace data
