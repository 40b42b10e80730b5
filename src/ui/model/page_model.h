// The base of the small objects that know and decide for a screen. QML makes them, draws their
// properties and calls their slots; they get everything else from the container.
//
//   class LoginModel : public ui::PageModel {
//     Q_OBJECT
//     QML_ELEMENT
//     Q_PROPERTY(bool busy READ busy NOTIFY changed)
//    public:
//     Q_INVOKABLE void signIn(const QString& email, const QString& password);
//    protected:
//     void start() override { follow(authNotifierProvider, [this](const auto&) { Q_EMIT changed();
//     }); }
//   };
#pragma once

#include <memory>
#include <vector>

#include <QObject>
#include <QPointer>
#include <QQmlParserStatus>

#include "kit/state/async_value.h"
#include "kit/state/container.h"
#include "kit/task.h"

class QQmlEngine;
class QQuickItem;

namespace ui {

// Gives the engine's screens their container. It must outlive the engine.
void provideContainer(QQmlEngine& engine, kit::Container& container);
kit::Container& containerOf(const QQmlEngine& engine);

class PageModel : public QObject, public QQmlParserStatus {
  Q_OBJECT
  Q_INTERFACES(QQmlParserStatus)

 public:
  explicit PageModel(QObject* parent = nullptr) : QObject(parent) {}

  // For tests and for models made by other models, which have no engine.
  void startWith(kit::Container& container);

  // Properties can be read from here on, before start().
  void classBegin() final;
  void componentComplete() override;

 Q_SIGNALS:
  // One signal for all properties of a screen: they are few and cheap to read.
  void changed();

 protected:
  // The screen's properties are set and the container is there.
  virtual void start() = 0;
  // What is there may be old: the page has come into sight, at first and again after others have
  // covered it.
  virtual void lookAgain() {}
  void lookAgainInSight();
  // The same in sight: some form has sent something, and it was answered.
  virtual void formAnswered() {}
  // What is there stays when it cannot be read again; whoever looks at it is told.
  template <typename T>
  void tellFailedReload(const kit::AsyncValue<T>& before, const kit::AsyncValue<T>& now) const {
    const bool reloaded = before.hasData() && before.isLoading() && !now.isLoading();
    if (reloaded && now.hasError()) tellFailedReload(now.error());
  }
  void tellFailedReload(const std::exception_ptr& error) const;
  // Texts that the model keeps are made anew here; those it makes when they are read need nothing.
  virtual void languageChanged() { Q_EMIT changed(); }

  kit::Container& container() const { return *container_; }

  // Calls now and after every change, until the screen closes.
  template <typename T, typename Call>
  void follow(const kit::Readable<T>& provider, Call call) {
    keep(container().subscribe(
        provider, [call = std::move(call)](const T*, const T& next) { call(next); },
        kit::Fire::atOnceToo));
  }
  void keep(kit::Subscription subscription) { subscriptions_.push_back(std::move(subscription)); }

  // Tells a coroutine whether its screen is still open: take it before the first await, test it
  // after each one.
  class Life {
   public:
    explicit operator bool() const { return !mark_.expired(); }

   private:
    friend class PageModel;
    explicit Life(std::weak_ptr<int> mark) : mark_(std::move(mark)) {}
    std::weak_ptr<int> mark_;
  };
  Life life() const { return Life(mark_); }

 private:
  void open(kit::Container& container);
  bool inSight() const;

  kit::Container* container_ = nullptr;
  QPointer<QQuickItem> page_;  // none for a model without a screen
  std::vector<kit::Subscription> subscriptions_;
  std::shared_ptr<int> mark_ = std::make_shared<int>();
};

}  // namespace ui
