// A call and its answer as they travel through the service client.
#pragma once

#include <memory>
#include <optional>
#include <stdexcept>
#include <utility>
#include <variant>

#include <QByteArray>
#include <QList>
#include <QString>

#include "core/errors/trouble.h"
#include "kit/json.h"
#include "kit/task.h"
#include "kit/uri.h"

namespace core {

class Transfer;

using Headers = QList<std::pair<QString, QString>>;

// A form whose parts are sent one after another.
struct FormData {
  struct File {
    QString field;
    QString fileName;
    QString contentType;
    QByteArray bytes;
    QString path;  // in place of the bytes: read while it is sent
  };
  QList<std::pair<QString, QString>> fields;
  QList<File> files;
};

using Body = std::variant<std::monostate, kit::Json, FormData>;

struct HttpRequest {
  QByteArray method;
  QString path;  // below the service's address
  kit::QueryItems query;
  Headers headers;
  Body body;
  bool expectsFile = false;            // the answer may be long
  std::shared_ptr<Transfer> transfer;  // follows the call; takes such an answer, if good

  void setHeader(const QString& name, const QString& value);
};

struct HttpResponse {
  int status = 0;
  Headers headers;
  QByteArray body;

  // Letter case does not count; empty when it is missing.
  QString header(QStringView name) const;
  // The body as JSON: null when it is empty, a text when it is no JSON and does not claim to be.
  // None when it is broken.
  std::optional<kit::Json> json() const;
  // A page in place of data comes from something between us and the service.
  bool isPage() const;
  // Whether what was asked for is done: some refusals come as a success whose body takes it back.
  bool isDone() const;
};

// There was no answer.
class HttpFailure : public std::runtime_error {
 public:
  // What is known beyond the trouble itself is for the log.
  explicit HttpFailure(Trouble trouble, const QString& reason = {})
      : std::runtime_error((reason.isEmpty() ? textOf(trouble) : reason).toStdString()),
        trouble(trouble) {}
  Trouble trouble;
};

// Something that brings a request to the service, or to the next in the chain. An answer of any
// status is an answer; a failure to get one is thrown as HttpFailure.
class HttpSender {
 public:
  virtual ~HttpSender() = default;
  virtual kit::Task<HttpResponse> send(HttpRequest request) = 0;
};

}  // namespace core
