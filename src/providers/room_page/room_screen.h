// What the page of a meeting asks of its screen. Tests answer themselves.
#pragma once

#include <chrono>
#include <functional>
#include <optional>

#include <QString>

#include "kit/task.h"

namespace providers {

// A message near the top of the window that may ask for a decision.
struct RoomNotice {
  struct Action {
    QString label;
    std::function<void()> run;  // may be empty: then the button only closes the message
  };
  QString text;
  std::optional<Action> primary;
  std::optional<Action> secondary;
  // Of several that wait about the same, only the newest is shown.
  QString subject;
  // Whether there is still a reason for it; empty: always.
  std::function<bool()> holds;
};

enum class HostLeaveAction { leaveMeeting, endMeeting };

class RoomScreen {
 public:
  virtual ~RoomScreen() = default;

  // Something that the page shows by itself is different now.
  virtual void refresh() = 0;

  virtual void showToast(const QString& text,
                         std::chrono::milliseconds time = std::chrono::seconds(3)) = 0;
  // One that is to be read whatever else there is to say. Its button copies a text, if there is
  // one.
  virtual void queueToast(const QString& text,
                          std::chrono::milliseconds time = std::chrono::seconds(3),
                          const QString& toCopy = {}) = 0;
  virtual void showNotice(RoomNotice notice) = 0;
  // The reasons of notices may have gone.
  virtual void reviewNotices() = 0;
  // A message that stays until the user has closed it.
  virtual void showMessage(const QString& title, const QString& text) = 0;

  // These end with the user's answer; none when he closed the question.
  virtual kit::Task<std::optional<HostLeaveAction>> chooseHostLeave() = 0;
  virtual kit::Task<bool> confirmLeave() = 0;
  // Whether to close the whiteboard although it cannot be saved.
  virtual kit::Task<bool> confirmUnsavedBoard() = 0;
  // None when the page was left meanwhile, which answers nothing.
  virtual kit::Task<std::optional<bool>> confirmTakeover(QString text) = 0;
  // The same; empty when he has none.
  virtual kit::Task<std::optional<QString>> askPasscode() = 0;

  // Closes a page that lies over this one. False when there is none.
  virtual bool closeCover() = 0;
  // Ends when the window has its normal size again; at once when it has.
  virtual kit::Task<> leaveMiniWindow() = 0;
};

}  // namespace providers
