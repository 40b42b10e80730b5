#include "ui/model/list_page_model.h"

#include <QSignalSpy>

#include "fake_service/open_channel.h"
#include "kit/state/async_provider.h"
#include "l10n/localization.h"
#include "testing/testing.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace {

using Names = QList<QString>;

struct Loads {
  QList<kit::Completer<Names>> all;
  kit::Task<Names> next() { return wait(all.emplaceBack()); }
  static kit::Task<Names> wait(kit::Completer<Names> load) { co_return co_await load; }
};

class NamesModel : public ui::ListPageModel {
 public:
  QAbstractListModel* rows() override { return &names_; }
  void show(const kit::AsyncProvider<Names>& names) {
    showList(names, names_, [this](const QString& name) { return finds({name}); });
  }
  // All that the page would show.
  QString page() const {
    QStringList shown = names_.rows();
    if (loading()) shown += u"loading"_s;
    if (failed()) shown += u"failed: "_s + failure();
    if (empty()) shown += u"empty"_s;
    if (nothingFound()) shown += u"nothing found"_s;
    if (reloading()) shown += u"reloading"_s;
    return shown.join(u", ");
  }

 protected:
  void start() override {}

 private:
  ui::KeyedListModel<QString> names_{
      [](const QString& name) { return name; },
      {{"greeting", [](const QString& name) { return l10n::texts().commonOk() + name; }}}};
};

TEST(ListPageModel, ShowsWhatThereIsThroughLoadsAndFailures) {
  Loads loads;
  Loads others;
  const kit::AsyncProvider<Names> names{"names", [&](kit::Ref) { return loads.next(); }};
  const kit::AsyncProvider<Names> other{"other", [&](kit::Ref) { return others.next(); }};
  kit::Container container;
  NamesModel model;
  model.startWith(container);
  model.show(names);
  EXPECT_EQ(model.page(), u"loading");
  loads.all[0].fail(std::runtime_error("no line"));
  EXPECT_EQ(model.page(), u"failed: no line");
  model.reload();
  EXPECT_EQ(model.page(), u"loading");
  loads.all[1].fail(std::runtime_error("no line yet"));
  EXPECT_EQ(model.page(), u"failed: no line yet");
  model.reload();
  loads.all[2].complete(Names());
  EXPECT_EQ(model.page(), u"empty");

  model.reload();
  EXPECT_EQ(model.page(), u"empty, reloading");
  loads.all[3].complete(Names{u"Ada"_s, u"Ben"_s});
  EXPECT_EQ(model.page(), u"Ada, Ben");
  model.reload();
  EXPECT_EQ(model.page(), u"Ada, Ben, reloading");
  loads.all[4].fail(std::runtime_error("no line"));
  EXPECT_EQ(model.page(), u"Ada, Ben") << "old data are better than none";
  EXPECT_EQ(ui::Toasts::instance().message(), u"no line"_s);
  container.invalidate(names);
  loads.all[5].fail(std::runtime_error("nobody has asked"));
  EXPECT_EQ(ui::Toasts::instance().message(), u"no line"_s);

  model.setSearch(u" AD"_s);
  EXPECT_EQ(model.page(), u"Ada");
  model.setSearch(u"x"_s);
  EXPECT_EQ(model.page(), u"nothing found") << "the page with its search field must stay";
  model.setSearch({});

  // Another page of a table: the old one stays until there is an answer, and no longer.
  model.show(other);
  EXPECT_EQ(model.page(), u"Ada, Ben, reloading");
  container.invalidate(names);
  EXPECT_EQ(model.page(), u"Ada, Ben, reloading");
  others.all[0].fail(std::runtime_error("no line"));
  EXPECT_TRUE(model.page().endsWith(u"failed: no line")) << model.page().toStdString();
  model.reload();
  others.all[1].complete(Names{u"Cleo"_s});
  EXPECT_EQ(model.page(), u"Cleo");
}

TEST(ListPageModel, ReadsAgainWhatHasFailedOnceTheServiceIsThere) {
  Loads loads;
  const kit::AsyncProvider<Names> names{"names", [&](kit::Ref) { return loads.next(); }};
  const fake_service::StompServer server;
  kit::Container container;
  NamesModel model;
  model.startWith(container);
  model.show(names);
  loads.all[0].fail(std::runtime_error("no line"));
  fake_service::openChannel(container, server);
  ASSERT_EQ(loads.all.size(), 2);
  loads.all[1].complete(Names{u"Ada"_s});
  EXPECT_EQ(model.page(), u"Ada");
}

TEST(ListPageModel, RowsAndPropertiesFollowTheLanguage) {
  Loads loads;
  const kit::AsyncProvider<Names> names{"names", [&](kit::Ref) { return loads.next(); }};
  kit::Container container;
  NamesModel model;
  model.startWith(container);
  model.show(names);
  loads.all[0].complete(Names{u"Ada"_s});
  QSignalSpy rows(model.rows(), &QAbstractItemModel::dataChanged);
  QSignalSpy properties(&model, &ui::PageModel::changed);
  l10n::Localization::instance().setChosenLanguage(u"fr"_s);
  EXPECT_EQ(rows.size(), 1);
  EXPECT_EQ(properties.size(), 1);
  l10n::Localization::instance().setChosenLanguage(u"en"_s);
}

}  // namespace
