#include "ui/navigation/navigator.h"

#include <QFile>
#include <QQmlEngine>

#include "providers/app/app_router.h"
#include "ui/model/page_model.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

constexpr auto shellSource = "qrc:/qt-project.org/imports/Palvora/Pages/Shell/HomeShell.qml";

// A page's file; the page that only names itself where there is none.
QUrl sourceOf(const router::Route& route) {
  const QString path =
      u"/qt-project.org/imports/Palvora/Pages/"_s + route.area + u'/' + route.page + u".qml"_s;
  return QFile::exists(u':' + path)
             ? QUrl(u"qrc:"_s + path)
             : QUrl(u"qrc:/qt-project.org/imports/Palvora/Navigation/MissingPage.qml"_s);
}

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

Navigator::Navigator(std::shared_ptr<router::Router> router)
    : router_(std::move(router)),
      pages_([](const Shown& p) { return QVariant(p.key); }, columns<Shown>(), this),
      branches_([](const Shown& p) { return QVariant(p.key); }, columns<Shown>(), this) {
  connect(router_.get(), &router::Router::changed, this, &Navigator::update);
  update();
}

Navigator* Navigator::create(QQmlEngine* engine, QJSEngine*) {
  return new Navigator(containerOf(*engine).read(providers::appRouterProvider));
}

void Navigator::push(const QString& location, const QVariant& extra) {
  router_->push(location, extra).detach();
}

int Navigator::branch() const {
  for (const auto& page : router_->pages())
    if (page.match.route->branch >= 0) return page.match.route->branch;
  return -1;
}

Navigator::Shown Navigator::shown(int key, const router::Match& match) {
  return {key, false, sourceOf(*match.route), match.route->page, match.inputs};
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
