// The router as the screens see it: `Navigator.go("/home")`, and the open pages as list models.
#pragma once

#include <QtQml/qqmlregistration.h>
#include <QUrl>

#include "kit/state/container.h"
#include "router/router.h"
#include "ui/model/keyed_list_model.h"

class QQmlEngine;
class QJSEngine;

namespace ui {

class Navigator : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
  // From the lowest page to the one on top. Roles: pageKey, source, name, inputs, isShell.
  Q_PROPERTY(QAbstractListModel* pages READ pages CONSTANT)
  // The home shell's branches that were opened. Roles: branch, source, name, inputs.
  Q_PROPERTY(QAbstractListModel* branches READ branches CONSTANT)
  Q_PROPERTY(int branch READ branch NOTIFY changed)
  Q_PROPERTY(QString location READ location NOTIFY changed)
  Q_PROPERTY(bool canGoBack READ canGoBack NOTIFY changed)

 public:
  explicit Navigator(kit::Container& container);
  static Navigator* create(QQmlEngine* engine, QJSEngine*);

  QAbstractListModel* pages() { return &pages_; }
  QAbstractListModel* branches() { return &branches_; }
  int branch() const;
  QString location() const { return router_->location(); }
  bool canGoBack() const { return router_->canPop(); }

  Q_INVOKABLE void go(const QString& location, const QVariant& extra = {}) {
    router_->go(location, extra);
  }
  Q_INVOKABLE void push(const QString& location, const QVariant& extra = {});
  // In a dialog over a wide window.
  Q_INVOKABLE void open(const QString& location, const QVariant& extra = {});
  Q_INVOKABLE void replace(const QString& location, const QVariant& extra = {}) {
    router_->replace(location, extra);
  }
  Q_INVOKABLE void back(const QVariant& result = {}) { router_->pop(result); }
  Q_INVOKABLE void goBranch(int branch) { router_->goBranch(branch); }

 Q_SIGNALS:
  void changed();
  // Before another page is shown, while the present one is still there.
  void pageLeft();

 private:
  struct Shown {
    int key;
    bool isShell;
    QUrl source;
    QString name;
    QVariantMap inputs;
  };
  static Shown shown(int key, const router::Match& match);
  void update();
  // Tells the page on show from others: its key and the shell's branch.
  std::pair<int, int> shownPage() const;

  kit::Container& container_;
  std::shared_ptr<router::Router> router_;
  std::pair<int, int> lastPage_{-1, -1};
  KeyedListModel<Shown> pages_;
  KeyedListModel<Shown> branches_;
};

}  // namespace ui
