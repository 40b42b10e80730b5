// A failure whose text is a refusal code ("meeting_not_started") or fit to show.
#pragma once

#include <stdexcept>

#include <QString>

namespace data {

class Failure : public std::runtime_error {
 public:
  explicit Failure(const QString& text) : std::runtime_error(text.toStdString()) {}
  QString text() const { return QString::fromUtf8(what()); }
};

// The service gave no answer or could not do its work; later it may.
class Unavailable : public Failure {
 public:
  using Failure::Failure;
};

}  // namespace data
