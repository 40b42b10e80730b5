// Messages to show, without a service.
#pragma once

#include "data/models/chat.h"

namespace chat_test {

inline kit::Json message(std::int64_t id, const QString& text, const QString& from = "u:2") {
  return {{"id", id},
          {"content", text},
          {"senderChatId", from},
          {"senderName", from == "u:1" ? "Ada" : "Bo Lind"},
          {"sentAt", kit::Instant::utc(2026, 1, 5, 9, 0, static_cast<int>(id * 20)).toIso8601()}};
}

inline kit::Json conversation(int length) {
  kit::Json messages = kit::Json::array();
  for (int id = 1; id <= length; ++id)
    messages.push_back(message(id, "Message number " + QString::number(id),
                               "u:" + QString::number(1 + id / 3 % 5)));
  return messages;
}

}  // namespace chat_test
