// A call to the meeting service that failed. Its text is fit to show.
#pragma once

#include <optional>
#include <stdexcept>

#include <QString>

#include "kit/json.h"

namespace core {

// What the service says of something: one message, or several, which get a line each.
QString textOf(const kit::Json& value);

// What the service says under one of its names. Some servers send a blank text where they say
// nothing.
std::optional<QString> wordsUnder(const kit::Json& body, std::string_view name);

class ApiException : public std::runtime_error {
 public:
  explicit ApiException(const QString& message, std::optional<int> statusCode = std::nullopt,
                        std::optional<kit::Json> data = std::nullopt)
      : std::runtime_error(message.toStdString()), statusCode(statusCode), data(std::move(data)) {}

  // What the service said to a call, as the error of that call.
  static ApiException fromAnswer(int status, const kit::Json& body);

  QString message() const { return QString::fromUtf8(what()); }

  // Both are none when there was no answer. A body that is no JSON is its text.
  std::optional<int> statusCode;
  std::optional<kit::Json> data;

  // The service's own name for the reason ("SESSION_REVOKED").
  std::optional<QString> code() const;
  bool isSessionRevoked() const;
  bool isEmailNotVerified() const;
};

}  // namespace core
