#include "ui/navigation/open_page.h"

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
  return u"qrc:/qt-project.org/imports/Palvora/Pages/"_s + route.area + u'/' + route.page +
         u".qml"_s;
}

kit::Task<QVariant> openPage(const kit::Container& container, QString location, QVariant extra) {
  const auto match = router::match(location, extra);
  if (!match || !isWindowWide()) {
    const auto router = container.read(providers::appRouterProvider);
    co_return co_await router->push(location, extra);
  }
  QVariantMap inputs = match->inputs;
  inputs[u"inDialog"_s] = true;
  const auto answer =
      co_await kit::arrival(Modals::instance().show(pageSource(*match->route), inputs));
  co_return answer.value_or(QVariant());
}

}  // namespace ui
