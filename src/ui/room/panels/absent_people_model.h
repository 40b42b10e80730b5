// The invitees who are not in the meeting yet, and whom its host can ring.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "providers/room_session/host_ring_provider.h"
#include "ui/model/keyed_list_model.h"
#include "ui/model/page_model.h"

namespace ui {

struct AbsentPerson {
  QString id;
  QString name;
  QString initials;
  QString status;    // what became of ringing him, or why he cannot be rung
  QString ringText;  // of the button; empty without one

  bool operator==(const AbsentPerson&) const = default;
};

class AbsentPeopleModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(QAbstractListModel* people READ people CONSTANT FINAL)
  Q_PROPERTY(bool canRingAll MEMBER canRingAll_ NOTIFY changed FINAL)

 public:
  AbsentPeopleModel();

  QAbstractListModel* people() { return &people_; }

  Q_INVOKABLE void ring(const QString& id);
  Q_INVOKABLE void ringAll();

 protected:
  void start() override;
  void languageChanged() override { look(); }

 private:
  void look();

  QString meetingId_;
  KeyedListModel<AbsentPerson> people_;
  bool canRingAll_ = false;
  bool canRing_ = false;  // the meeting rings its people
  kit::Subscription rings_;
};

}  // namespace ui
