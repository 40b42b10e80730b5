// The base of a page, pane or dialog that is a list. It knows whether there is something to show,
// and keeps it while it is loaded anew, also when that fails; a toast says so to who has caused it.
// It is read again whenever its page comes back into sight, and after a failure when the service is
// there again.
//
//   class ContactsModel : public ui::ListPageModel {
//     Q_OBJECT
//     QML_ELEMENT
//    public:
//     QAbstractListModel* rows() override { return &contacts_; }
//    protected:
//     void start() override {
//       showList(contactsProvider, contacts_, [this](const Contact& c) { return finds({c.name});
//       });
//     }
//    private:
//     KeyedListModel<Contact> contacts_{&Contact::id, {{"name", &Contact::name}}};
//   };
//
//   PageFrame { list: contacts … }
#pragma once

#include <initializer_list>

#include <QtQml/qqmlregistration.h>

#include "kit/state/async_value.h"
#include "ui/model/keyed_list_model.h"
#include "ui/model/page_model.h"

namespace ui {

class ListPageModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("every list has its own model")
  Q_PROPERTY(QAbstractListModel* rows READ rows CONSTANT FINAL)
  // Of these four, one at most: the first load runs; it has failed; there is nothing; the search
  // finds nothing.
  Q_PROPERTY(bool loading READ loading NOTIFY changed FINAL)
  Q_PROPERTY(bool failed READ failed NOTIFY changed FINAL)
  Q_PROPERTY(bool empty READ empty NOTIFY changed FINAL)
  Q_PROPERTY(bool nothingFound READ nothingFound NOTIFY changed FINAL)
  // Why it has failed.
  Q_PROPERTY(QString failure READ failure NOTIFY changed FINAL)
  // What is shown is being loaded anew.
  Q_PROPERTY(bool reloading READ reloading NOTIFY changed FINAL)
  // loadMore() would bring more.
  Q_PROPERTY(bool more READ more NOTIFY changed FINAL)
  Q_PROPERTY(QString search READ search WRITE setSearch NOTIFY changed FINAL)

 public:
  virtual QAbstractListModel* rows() = 0;

  bool loading() const { return state_ == State::Loading || findsLater(); }
  bool failed() const { return state_ == State::Failed; }
  QString failure() const;
  bool empty() const { return filled() && isBare() && !narrowed(); }
  bool nothingFound() const { return filled() && isBare() && narrowed() && !findsLater(); }
  bool reloading() const { return state_ == State::Reloading; }
  bool more() const { return state_ == State::Shown && hasMore(); }
  const QString& search() const { return search_; }
  void setSearch(const QString& text);

  Q_INVOKABLE virtual void reload();
  Q_INVOKABLE virtual void loadMore() {}

 protected:
  // Shows the list that a provider has, now and after every change, until another one is shown.
  template <typename Row>
  void showList(const kit::Readable<kit::AsyncValue<QList<Row>>>& provider,
                KeyedListModel<Row>& rows,
                std::function<bool(const std::type_identity_t<Row>&)> fits = nullptr) {
    showList(provider, [&rows, fits = std::move(fits)](const QList<Row>& all) {
      QList<Row> shown = all;
      if (fits) shown.removeIf([&](const Row& row) { return !fits(row); });
      rows.setRows(shown);
    });
  }
  // The same for data of any form: `fill` puts them into the rows.
  template <typename T>
  void showList(const kit::Readable<kit::AsyncValue<T>>& provider,
                std::function<void(const std::type_identity_t<T>&)> fill) {
    invalidate_ = [this, provider] { container().invalidate(provider); };
    fill_ = [this, provider, fill = std::move(fill)] {
      if (const auto value = container().read(provider); value.hasData()) fill(*value.data());
    };
    list_ = container().subscribe(
        provider,
        [this](const auto*, const kit::AsyncValue<T>& value) {
          take(value.hasData(), value.isLoading(), value.error());
        },
        kit::Fire::atOnceToo);
  }
  // What is shown belongs to another list: the next one begins with its first load.
  void startOver() { state_ = State::Loading; }
  // Fills the rows again from the data there are: after a change of what is chosen from them.
  void refill();

  // Whether any of these texts contains what is searched for.
  bool finds(std::initializer_list<QString> texts) const;
  // Whether the user sees a part of the list only: then no rows do not mean that there are none.
  virtual bool narrowed() const { return !search_.trimmed().isEmpty(); }
  virtual bool hasMore() const { return false; }

  void languageChanged() override { refill(); }
  void lookAgain() override;
  void formAnswered() override { readAgain(); }
  // For lists that somebody else keeps fresh.
  virtual void readAgain() { reload(); }
  // The user has caused what is loaded now: when that fails, he is told.
  void awaitAnswer() { isAwaited_ = true; }

 private:
  enum class State { Loading, Failed, Shown, Reloading };

  bool filled() const { return state_ == State::Shown || state_ == State::Reloading; }
  // Nothing that has come fits, and more is on its way.
  bool findsLater() const {
    return state_ == State::Reloading && isBare() && narrowed() && hasMore();
  }
  bool isBare() const { return const_cast<ListPageModel*>(this)->rows()->rowCount() == 0; }
  void take(bool hasData, bool isLoading, const std::exception_ptr& error);

  State state_ = State::Loading;
  std::exception_ptr error_;
  bool isAwaited_ = false;
  QString search_;
  std::function<void()> invalidate_;
  std::function<void()> fill_;
  kit::Subscription list_;
  kit::Subscription line_;  // to the service, while there is nothing to show without it
};

}  // namespace ui
