// The devices of one kind as a select shows them. Choosing one uses it, before a meeting and in it.
#pragma once

#include <QtQml/qqmlregistration.h>

#include <QVariantList>

#include "media/media_types.h"
#include "ui/model/page_model.h"

namespace ui {

class DeviceMenu : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(Kind kind MEMBER kind_ FINAL)
  Q_PROPERTY(QString label READ label NOTIFY changed FINAL)
  // Whether the system may choose the camera, too.
  Q_PROPERTY(bool systemCamera MEMBER systemCamera_ FINAL)
  // {id, text}; microphones and loudspeakers begin with the system's own choice.
  Q_PROPERTY(QVariantList entries READ entries NOTIFY entriesChanged FINAL)
  Q_PROPERTY(int chosen READ chosen NOTIFY changed FINAL)
  // What the system's own choice means.
  Q_PROPERTY(QString note READ note NOTIFY changed FINAL)

 public:
  enum Kind { Camera, Microphone, Speaker };
  Q_ENUM(Kind)

  QString label() const;
  const QVariantList& entries() const { return entries_; }
  int chosen() const;
  QString note() const;

  Q_INVOKABLE void choose(int index);

 Q_SIGNALS:
  void entriesChanged();

 protected:
  void start() override;
  void languageChanged() override { list(); }

 private:
  using DeviceId = std::optional<QString>;

  // The device in use; none for the system's own choice.
  DeviceId inUse() const;
  void list();
  kit::Task<> use(QString id);

  Kind kind_ = Camera;
  bool systemCamera_ = false;
  QVariantList entries_;
};

}  // namespace ui
