// The pages that are open, one above the other, and the ways between them.
#pragma once

#include <functional>
#include <optional>

#include <QList>
#include <QObject>
#include <QVariant>

#include "kit/tasks.h"
#include "router/route_table.h"

namespace router {

// One open page. Its key stays while the page stays, also when its inputs change.
struct Page {
  int key = 0;
  QString location;
  Match match;
  kit::Completer<QVariant> result;
};

// A branch of the home shell that was opened and keeps its page.
struct Branch {
  QString location;
  Match match;
};

class Router : public QObject {
  Q_OBJECT

 public:
  struct Rules {
    // The location to go to instead, none to stay.
    std::function<std::optional<QString>(const QString& path)> redirect;
    // Whether a page that asks before its exit may be left now.
    std::function<kit::Task<bool>(const Page& page)> mayLeave;
  };
  explicit Router(Rules rules = {}) : rules_(std::move(rules)) {}

  // Replaces everything that is open.
  void go(const QString& location, const QVariant& extra = {});
  // Opens a page above the present one; the task ends with the value it is closed with.
  kit::Task<QVariant> push(QString location, QVariant extra = {});
  // Puts a page in place of the top one.
  void replace(const QString& location, const QVariant& extra = {});
  void pop(const QVariant& result = {});
  bool canPop() const { return pages_.size() > 1; }

  // Shows a branch of the home shell as it was left; the one already shown, from its beginning.
  void goBranch(int branch);

  // Asks the redirect again, after something it looks at has changed.
  void refresh();

  // With its query; empty before the first navigation.
  QString location() const { return pages_.isEmpty() ? QString() : pages_.back().location; }
  const QList<Page>& pages() const { return pages_; }
  const QList<Branch>& branches() const { return branches_; }

 Q_SIGNALS:
  void changed();

 private:
  struct Target {
    QString location;
    Match match;
  };
  // Follows redirects; none when no route matches in the end.
  std::optional<Target> resolve(QString location, const QVariant& extra) const;
  kit::Task<bool> mayLeaveFrom(qsizetype first);
  kit::Task<> open(qsizetype keep, QString location, QVariant extra,
                   std::optional<kit::Completer<QVariant>> result);
  void place(qsizetype keep, Target target, std::optional<kit::Completer<QVariant>> result);
  void rememberBranches();

  Rules rules_;
  QList<Page> pages_;
  QList<Branch> branches_ = QList<Branch>(branchCount);
  kit::Generation navigation_;
  int nextKey_ = 1;
};

}  // namespace router
