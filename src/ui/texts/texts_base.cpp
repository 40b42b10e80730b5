#include "ui/texts/texts_base.h"

#include <QGuiApplication>

namespace ui {

TextsBase::TextsBase(QObject* templates) : templates_(templates) {
  QJSEngine::setObjectOwnership(templates, QJSEngine::CppOwnership);
  auto& localization = l10n::Localization::instance();
  const auto follow = [this] {
    QGuiApplication::setLayoutDirection(l10n::Localization::instance().direction());
    Q_EMIT changed();
  };
  connect(&localization, &l10n::Localization::changed, this, follow);
  follow();
}

QString TextsBase::language() const { return l10n::Localization::instance().language(); }

bool TextsBase::rightToLeft() const {
  return l10n::Localization::instance().direction() == Qt::RightToLeft;
}

QJSValue TextsBase::function(const QString& name) const {
  const QJSValue templates = qjsEngine(this)->newQObject(templates_.get());
  const QJSValue function = templates.property(name);
  // QML calls it with `Texts` as its object, which it is no method of.
  return function.property(QStringLiteral("bind")).callWithInstance(function, {templates});
}

}  // namespace ui
