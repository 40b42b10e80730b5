// The backgrounds that the camera can have. Choosing one applies it, before a meeting and in it.
#pragma once

#include <QtQml/qqmlregistration.h>

#include <QUrl>
#include <QVariantList>

#include "data/models/background_effect.h"
#include "ui/model/page_model.h"

namespace ui {

class BackgroundMenu : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  // This computer can do it and the plan includes it.
  Q_PROPERTY(bool offered READ isOffered NOTIFY changed FINAL)
  // {text, icon, picture}
  Q_PROPERTY(QVariantList tiles READ tiles NOTIFY tilesChanged FINAL)
  Q_PROPERTY(int chosen READ chosen NOTIFY changed FINAL)
  // A picture of the user's own is being read.
  Q_PROPERTY(bool reading MEMBER reading_ NOTIFY changed FINAL)

 public:
  bool isOffered() const;
  const QVariantList& tiles() const { return tiles_; }
  int chosen() const;

  // False for the tile that needs a picture of the user's own first.
  Q_INVOKABLE bool choose(int tile);
  Q_INVOKABLE void chooseOwn(const QUrl& file);

 Q_SIGNALS:
  void tilesChanged();

 protected:
  void start() override;
  void languageChanged() override { draw(); }

 private:
  void draw();
  void apply(data::BackgroundEffect effect);
  kit::Task<> read(QString path);

  QVariantList tiles_;
  bool reading_ = false;
};

}  // namespace ui
