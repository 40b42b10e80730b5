#include "ui/navigation/open_page.h"

#include <QFile>
#include <QGuiApplication>
#include <QWindow>

#include "kit/tasks.h"
#include "providers/app/app_router.h"
#include "ui/theme/theme.h"
#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {

bool isWindowWide() {
  for (const QWindow* window : QGuiApplication::topLevelWindows())
    if (window->isVisible() && window->type() != Qt::ToolTip)
      return Theme::isWide(window->width(), window->height());
  return false;
}

QUrl pageSource(const router::Route& route) {
  const QString path =
      u"/qt-project.org/imports/Palvora/Pages/"_s + route.area + u'/' + route.page + u".qml"_s;
  return QFile::exists(u':' + path) ? QUrl(u"qrc:"_s + path) : QUrl();
}

kit::Task<QVariant> openPage(const kit::Container& container, QString location, QVariant extra) {
  const auto match = router::match(location, extra);
  const QUrl source = match ? pageSource(*match->route) : QUrl();
  if (!source.isValid() || !isWindowWide()) {
    const auto router = container.read(providers::appRouterProvider);
    co_return co_await router->push(location, extra);
  }
  QVariantMap inputs = match->inputs;
  inputs[u"inDialog"_s] = true;
  const auto answer = co_await kit::arrival(Modals::instance().show(source, inputs));
  co_return answer.value_or(QVariant());
}

}  // namespace ui
