// Who is in the meeting, and what the user can do with everybody.
#pragma once

#include <QtQml/qqmlregistration.h>

#include <QVariantList>

#include "panel_person.h"
#include "ui/model/page_model.h"

namespace ui {

class ParticipantsModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL)
  Q_PROPERTY(QAbstractListModel* people READ people CONSTANT FINAL)
  Q_PROPERTY(bool actsAsHost READ actsAsHost NOTIFY changed FINAL)

 public:
  ParticipantsModel();

  PanelPeople* people() { return &people_; }
  bool actsAsHost() const { return context_.actsAsHost; }

  Q_INVOKABLE void pressMicrophone(const QString& identity);
  Q_INVOKABLE void pressCamera(const QString& identity);
  Q_INVOKABLE void muteAll();
  Q_INVOKABLE void invite();

  // The menu of what concerns all, and what its entries do.
  Q_INVOKABLE QVariantList menu() const;
  Q_INVOKABLE void choose(int entry);

 protected:
  void start() override;
  void languageChanged() override { look(); }

 private:
  enum Entry { AskToMuteAll, AskToStartVideoAll, ToggleHideNonVideo, RemoveMultiPin };

  void look();
  const media::Participant* find(const QString& identity) const;
  void askForVideo();
  kit::Task<> forAll(std::function<kit::Task<>()> work, QString done, QString failed);

  QString meetingId_;
  PanelPeople people_;
  PanelContext context_;
  std::vector<media::Participant> shown_;  // as the rows have them
};

}  // namespace ui
