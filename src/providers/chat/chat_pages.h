// Reads one meeting's chat from the service, a page at a time. What was said long ago is only told
// from the first message on: it waits here until it reaches what is known, and after a failure the
// next attempt goes on from there.
#pragma once

#include <functional>

#include "data/repositories/chat_repository.h"
#include "kit/tasks.h"

namespace providers {

class ChatPages {
 public:
  using Page = data::ChatHistoryResult;
  static constexpr std::int64_t largest = 500;

  ChatPages(kit::Ref ref, QString meetingId);

  // These fail when the chat has ended meanwhile, or has begun anew.
  kit::Task<Page> newest(std::int64_t limit) { return get(limit, std::nullopt); }
  kit::Task<Page> after(std::int64_t messageId, std::int64_t limit = largest);
  kit::Task<Page> allBefore(std::int64_t messageId);
  // Whether an attempt to bring these has failed half-way.
  bool hasBeginning() const { return !beginning_.isEmpty(); }

  // For who may be about to leave: waits for work with pages as long as they come, and fails when
  // none has come for too long. The work itself goes on: what comes late is not lost.
  template <typename T>
  kit::Task<T> whileTheyCome(kit::Task<T> work) {
    const kit::Completer<T> outcome;
    lastPage_ = clock_->monotonic();
    const auto watch = clock_->every(std::chrono::seconds(1), [this, outcome] {
      if (clock_->monotonic() - lastPage_ >= patience) outcome.fail(kit::TimedOut());
    });
    outcome.follow(std::move(work));
    co_return co_await outcome;
  }

  // What waits here changes like everything else.
  void update(std::int64_t id, const std::function<void(data::ChatMessageModel&)>& apply);
  // Another session of the meeting begins with an empty chat.
  void startAnew();

 private:
  static constexpr kit::Duration patience = std::chrono::seconds(5);

  kit::Task<Page> get(std::int64_t limit, std::optional<std::int64_t> since);
  // Some services give the chat of all sessions: this one begins with the last end that a start
  // follows, for people also write before the host comes. Returns an end that no start follows.
  std::int64_t leaveOutEarlier(QList<data::ChatMessageModel>& messages);

  const kit::Ref ref_;
  const std::shared_ptr<kit::Clock> clock_;
  const QString meetingId_;
  kit::Generation session_;
  QList<data::ChatMessageModel> beginning_;
  bool isBegun_ = false;      // to be read
  std::int64_t start_ = 0;    // of this session, where others stand before it
  kit::Duration lastPage_{};  // when it came
};

// 0 without any.
std::int64_t newestIn(const QList<data::ChatMessageModel>& messages);
// The highest id that there can be without any.
std::int64_t oldestIn(const QList<data::ChatMessageModel>& messages);

}  // namespace providers
