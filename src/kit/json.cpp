/*
 * Reads bytes as JSON in at most two attempts, writes values compactly and looks up members by
 * type. A scan of the nesting goes first, then a parse that reports failure as a discarded value
 * instead of throwing; only after a failure is the input mended and parsed once more. The typed
 * lookups go through member(), so a missing key, a wrong type and a value that is no object end in
 * the same empty result.
 */
#include "kit/json.h"

#include <cmath>

namespace kit {
namespace {

// Copying, comparing and writing a value take stack for each level.
constexpr int deepestNesting = 500;

// Counts brackets outside of strings without building anything: 500 open levels pass, the 501st
// opening bracket refuses the text. Brackets that do not match are left to the parser.
bool nestsTooDeep(const QByteArray& bytes) {
  int depth = 0;
  bool inText = false;
  for (const char *at = bytes.begin(), *end = bytes.end(); at < end; ++at) {
    if (inText) {
      // The character behind a backslash is skipped, so an escaped quote does not end the string.
      // A backslash as the last byte moves the pointer past the end, hence the < in the loop's
      // condition.
      if (*at == '\\')
        ++at;
      else if (*at == '"')
        inText = false;
      continue;
    }
    switch (*at) {
      case '"':
        inText = true;
        break;
      case '[':
      case '{':
        if (++depth > deepestNesting) return true;
        break;
      case ']':
      case '}':
        --depth;
        break;
      default:
        break;
    }
  }
  return false;
}

// The value of an escape like \ud83d at a place, or 0.
int escapedUnit(const QByteArray& bytes, qsizetype at) {
  if (bytes.size() < at + 6 || bytes[at] != '\\' || bytes[at + 1] != 'u') return 0;
  bool read = false;
  const int unit = bytes.mid(at + 2, 4).toInt(&read, 16);
  return read ? unit : 0;
}

// Texts cut in the middle of an emoji, and bytes that are not UTF-8, get the replacement character.
QByteArray mended(const QByteArray& bytes) {
  // The way through QString replaces invalid UTF-8, so afterwards only escapes can hold half a
  // pair.
  QByteArray text = QString::fromUtf8(bytes).toUtf8();
  for (qsizetype at = text.indexOf('\\'); at >= 0; at = text.indexOf('\\', at)) {
    const int unit = escapedUnit(text, at);
    if (!QChar::isSurrogate(static_cast<char32_t>(unit))) {
      // Stepping over both characters keeps the second backslash of an escaped backslash from
      // being read as the start of an escape.
      at += 2;
    } else if (QChar::isHighSurrogate(static_cast<char32_t>(unit)) &&
               QChar::isLowSurrogate(static_cast<char32_t>(escapedUnit(text, at + 6)))) {
      at += 12;
    } else {
      // Four digits replace four, so the length is unchanged and the search goes on right behind
      // this escape.
      text.replace(at + 2, 4, "fffd");
      at += 6;
    }
  }
  return text;
}

}  // namespace

std::optional<Json> parseJson(const QByteArray& bytes) {
  if (nestsTooDeep(bytes)) return std::nullopt;
  Json value = Json::parse(bytes.begin(), bytes.end(), nullptr, false);
  if (value.is_discarded()) {
    const QByteArray whole = mended(bytes);
    // Where mending changed nothing, a second parse would fail just the same.
    if (whole == bytes) return std::nullopt;
    value = Json::parse(whole.begin(), whole.end(), nullptr, false);
    if (value.is_discarded()) return std::nullopt;
  }
  return value;
}

std::optional<Json> parseJson(const QString& text) { return parseJson(text.toUtf8()); }

QByteArray toJsonBytes(const Json& value) {
  return QByteArray::fromStdString(value.dump(-1, ' ', false, Json::error_handler_t::replace));
}

QString toJsonText(const Json& value) { return QString::fromUtf8(toJsonBytes(value)); }

const Json* member(const Json& object, std::string_view key) {
  if (!object.is_object()) return nullptr;
  const auto found = object.find(key);
  // The pointer leads into the object itself, so it must not be used after the object is changed
  // or gone.
  return found == object.end() ? nullptr : &*found;
}

std::optional<QString> textMember(const Json& object, std::string_view key) {
  const auto* value = member(object, key);
  if (!value || !value->is_string()) return std::nullopt;
  return value->get<QString>();
}

std::optional<std::int64_t> integerMember(const Json& object, std::string_view key) {
  const auto* value = member(object, key);
  if (!value || !value->is_number()) return std::nullopt;
  if (value->is_number_float()) {
    const double number = value->get<double>();
    // Written as a negation so that NaN is refused too. The limit lies below 2^63, beyond which
    // the cast is undefined; fractions are cut towards zero, so -2.7 gives -2.
    if (!(std::abs(number) < 9e18)) return std::nullopt;
    return static_cast<std::int64_t>(number);
  }
  return value->get<std::int64_t>();
}

std::optional<bool> boolMember(const Json& object, std::string_view key) {
  const auto* value = member(object, key);
  if (!value || !value->is_boolean()) return std::nullopt;
  return value->get<bool>();
}

}  // namespace kit
