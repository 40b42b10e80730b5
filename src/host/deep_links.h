// Brings links to the application, those from before it was ready too.
#pragma once

#include <QStringList>

#include "host/method_channel.h"

namespace host {

// Speaks on "velk_conference/deep_link": the application calls "fendraReady" once it can take
// links, and gets each by "onLink".
class DeepLinks {
 public:
  explicit DeepLinks(Messenger& messenger);
  ~DeepLinks();
  DeepLinks(const DeepLinks&) = delete;
  DeepLinks& operator=(const DeepLinks&) = delete;

  void deliver(const QString& link);

 private:
  kit::Task<QVariant> answer(QString method);
  void flush();

  Messenger& messenger_;
  bool ready_ = false;
  QStringList waiting_;
};

}  // namespace host
