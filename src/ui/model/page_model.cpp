#include "ui/model/page_model.h"

#include <QQmlEngine>

#include "l10n/localization.h"

namespace ui {
namespace {

constexpr auto propertyName = "_palvora_container";

}  // namespace

void provideContainer(QQmlEngine& engine, kit::Container& container) {
  engine.setProperty(propertyName, QVariant::fromValue<void*>(&container));
}

kit::Container& containerOf(const QQmlEngine& engine) {
  auto* container = static_cast<kit::Container*>(engine.property(propertyName).value<void*>());
  if (!container) qFatal("this QML engine was given no container");
  return *container;
}

void PageModel::startWith(kit::Container& container) {
  open(container);
  start();
}

void PageModel::classBegin() { open(containerOf(*qmlEngine(this))); }

void PageModel::open(kit::Container& container) {
  container_ = &container;
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this,
          [this] { languageChanged(); });
}

}  // namespace ui
