#include "ui/model/page_model.h"

#include <QQmlContext>
#include <QQmlEngine>
#include <QQuickItem>

#include "core/errors/error_texts.h"
#include "l10n/localization.h"
#include "ui/model/sent_forms.h"
#include "ui/widgets/toasts.h"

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

void PageModel::componentComplete() {
  start();
  // The item that the model is written in. Those between the two come and go with what it shows.
  page_ = qobject_cast<QQuickItem*>(qmlContext(this)->contextObject());
  if (page_) connect(page_, &QQuickItem::visibleChanged, this, &PageModel::lookAgainInSight);
  keep(container().subscribe(sentFormsProvider, [this](const int*, int) {
    if (inSight()) formAnswered();
  }));
}

void PageModel::lookAgainInSight() {
  if (inSight()) lookAgain();
}

bool PageModel::inSight() const { return !page_ || page_->isVisible(); }

void PageModel::tellFailedReload(const std::exception_ptr& error) const {
  if (inSight()) showAppToast(core::apiErrorText(l10n::texts(), error));
}

void PageModel::open(kit::Container& container) {
  container_ = &container;
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this,
          [this] { languageChanged(); });
}

}  // namespace ui
