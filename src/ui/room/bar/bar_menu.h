// The base of the bar's menus. An open menu follows what its list is made from.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "bar_part.h"
#include "l10n/localization.h"
#include "menu_list.h"
#include "providers/rights/rights.h"

namespace ui {

class BarMenu : public BarPart {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Each menu has its own model")
  Q_PROPERTY(QVariantList entries READ entries NOTIFY entriesChanged FINAL)

 public:
  const QVariantList& entries() const { return list_.entries(); }
  Q_INVOKABLE void choose(int value);

 Q_SIGNALS:
  void entriesChanged();

 protected:
  virtual MenuList makeList() = 0;

  template <typename... Providers>
  void followAll(const Providers&... providers) {
    (follow(providers, [this](const auto&) { refresh(); }), ...);
  }

  void languageChanged() override {
    if (isStarted()) refresh();
    Q_EMIT changed();
  }

  bool isBarred(providers::Act act) const { return !container().read(providers::mayProvider(act)); }

  void refresh();
  bool isStarted() const { return !list_.isEmpty(); }

 private:
  MenuList list_;
};

}  // namespace ui
