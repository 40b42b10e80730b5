// What is behind a link, in a few words.
#pragma once

#include <QQmlEngine>

#include "providers/chat/chat_history.h"
#include "ui/model/page_model.h"

namespace ui {

class LinkPreviewModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString meetingId MEMBER meetingId_ FINAL REQUIRED)
  Q_PROPERTY(QString link MEMBER link_ FINAL REQUIRED)
  Q_PROPERTY(bool known READ known NOTIFY changed FINAL)
  Q_PROPERTY(QString site READ site NOTIFY changed FINAL)
  Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
  Q_PROPERTY(QString description READ description NOTIFY changed FINAL)
  Q_PROPERTY(QString picture READ picture NOTIFY changed FINAL)

 public:
  bool known() const { return preview_.has_value(); }
  QString site() const;
  QString title() const { return known() ? preview_->title.value_or(QString()) : QString(); }
  QString description() const {
    return known() ? preview_->description.value_or(QString()) : QString();
  }
  QString picture() const;

 protected:
  void start() override;

 private:
  QString meetingId_;
  QString link_;
  std::optional<providers::ChatLinkPreview> preview_;
};

}  // namespace ui
