// A list whose rows something is done with: one thing at a time, after a question where it cannot
// be taken back. Its end is told, and the list is read again.
//
//   act({.call = [admin, id] { return admin->revokeInvitation(id); },
//        .done = texts.hosts_revokedFor(email),
//        .title = texts.hosts_revokeTitle(), .body = …, .confirm = texts.hosts_revoke()});
#pragma once

#include <functional>

#include <QtQml/qqmlregistration.h>

#include "kit/tasks.h"
#include "ui/model/paged_list_model.h"

namespace ui {

class ActingListModel : public PagedListModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("every list has its own model")
  Q_PROPERTY(bool busy READ busy NOTIFY changed FINAL)

 public:
  bool busy() const { return underWay_ > 0; }

 protected:
  struct Deed {
    std::function<kit::Task<>()> call;
    QString done = {};  // said when it went well, where the list does not show it
    // The question before; none without a title.
    QString title = {};
    QString body = {};
    QString confirm = {};
  };
  void act(Deed deed);

 private:
  kit::Task<> run(Deed deed);

  kit::SerialQueue deeds_;
  int underWay_ = 0;
};

}  // namespace ui
