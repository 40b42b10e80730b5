// The reactions of the open meeting: those in the air, and the user's own.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "providers/choices/switches.h"
#include "providers/signals/reactions.h"
#include "ui/model/keyed_list_model.h"
#include "ui/model/page_model.h"

namespace ui {

class ReactionsModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ NOTIFY changed FINAL)
  Q_PROPERTY(QStringList choices READ choices CONSTANT FINAL)
  Q_PROPERTY(bool enabled READ isEnabled NOTIFY changed FINAL)
  Q_PROPERTY(bool handRaised READ isHandRaised NOTIFY changed FINAL)

  // Roles: emoji, name, seed (between 0 and 1, always the same for one reaction).
  Q_PROPERTY(QAbstractListModel* flying READ flying CONSTANT FINAL)
  Q_PROPERTY(bool aboveToolbar READ isAboveToolbar NOTIFY changed FINAL)
  Q_PROPERTY(bool rising READ isRising NOTIFY changed FINAL)

 public:
  ReactionsModel();

  static QStringList choices() { return providers::reactionEmoji(); }
  bool isEnabled() const { return prefs_.showReactions; }
  bool isHandRaised() const { return handRaised_; }
  QAbstractListModel* flying() { return &flying_; }
  bool isAboveToolbar() const { return prefs_.reactionsAboveToolbar; }
  bool isRising() const { return prefs_.animateEmojis; }

  Q_INVOKABLE void send(const QString& emoji);
  Q_INVOKABLE void toggleHand();

 protected:
  void start() override;

 private:
  QString meetingId_;
  providers::DisplayPrefs prefs_;
  bool handRaised_ = false;
  KeyedListModel<providers::ReactionEvent> flying_;
};

}  // namespace ui
