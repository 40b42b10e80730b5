// Who waits to be let in, for the hosts.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "providers/room_session/waiting_list.h"
#include "ui/model/keyed_list_model.h"
#include "ui/model/page_model.h"

namespace ui {

class WaitingPeopleModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QAbstractListModel* people READ people CONSTANT FINAL)

 public:
  WaitingPeopleModel();

  QAbstractListModel* people() { return &people_; }

  // The person leaves the list at once. When that fails he comes back, and the user is told.
  Q_INVOKABLE void admit(const QString& key);
  Q_INVOKABLE void deny(const QString& key);

 protected:
  void start() override;

 private:
  KeyedListModel<providers::WaitingParticipant> people_;
};

}  // namespace ui
