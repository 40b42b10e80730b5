#include "ui/navigation/navigator.h"

#include <QQmlEngine>

#include "providers/app/app_router.h"
#include "ui/model/page_model.h"
#include "ui/navigation/open_page.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

constexpr auto shellSource = "qrc:/qt-project.org/imports/Palvora/Pages/Shell/HomeShell.qml";

template <typename Row>
auto columns() {
  using Column = typename KeyedListModel<Row>::Column;
  return QList<Column>{{"pageKey", [](const Row& p) { return QVariant(p.key); }},
                       {"source", [](const Row& p) { return QVariant(p.source); }},
                       {"name", [](const Row& p) { return QVariant(p.name); }},
                       {"inputs", [](const Row& p) { return QVariant(p.inputs); }},
                       {"isShell", [](const Row& p) { return QVariant(p.isShell); }}};
}

}  // namespace

Navigator::Navigator(kit::Container& container)
    : container_(container),
      router_(container.read(providers::appRouterProvider)),
      pages_([](const Shown& p) { return QVariant(p.key); }, columns<Shown>(), this),
      branches_([](const Shown& p) { return QVariant(p.key); }, columns<Shown>(), this) {
  connect(router_.get(), &router::Router::changed, this, &Navigator::update);
  update();
}

Navigator* Navigator::create(QQmlEngine* engine, QJSEngine*) {
  return new Navigator(containerOf(*engine));
}

void Navigator::push(const QString& location, const QVariant& extra) {
  router_->push(location, extra).detach();
}

void Navigator::open(const QString& location, const QVariant& extra) {
  openPage(container_, location, extra).detach();
}

int Navigator::branch() const {
  for (const auto& page : router_->pages())
    if (page.match.route->branch >= 0) return page.match.route->branch;
  return -1;
}

Navigator::Shown Navigator::shown(int key, const router::Match& match) {
  return {key, false, pageSource(*match.route), match.route->page, match.inputs};
}

std::pair<int, int> Navigator::shownPage() const {
  const auto& pages = router_->pages();
  return pages.isEmpty() ? std::pair(-1, -1)
                         : std::pair(pages.back().key, pages.back().match.route->branch);
}

void Navigator::update() {
  if (std::exchange(lastPage_, shownPage()) != shownPage()) Q_EMIT pageLeft();
  QList<Shown> pages;
  for (const auto& page : router_->pages()) {
    pages +=
        page.match.route->branch < 0
            ? shown(page.key, page.match)
            : Shown{page.key, true, QUrl(QString::fromLatin1(shellSource)), u"HomeShell"_s, {}};
  }
  QList<Shown> branches;
  const auto& opened = router_->branches();
  for (int i = 0; i < opened.size(); ++i)
    if (opened[i].match.route) branches += shown(i, opened[i].match);
  branches_.setRows(branches);
  pages_.setRows(pages);
  Q_EMIT changed();
}

}  // namespace ui
