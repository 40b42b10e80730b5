// Dialogs that answer: C++ awaits the future, QML hands a function.
#pragma once

#include <functional>
#include <optional>
#include <QFuture>
#include <QJSValue>
#include <QObject>
#include <QPointer>
#include <QQmlEngine>
#include <QVariantMap>
#include <utility>

namespace ui {

// Decides the colours of a dialog's primary button.
namespace AppModalKind {
Q_NAMESPACE
QML_ELEMENT
enum Value { Info, Destructive, Warning, Success };
Q_ENUM_NS(Value)
}  // namespace AppModalKind

// A page's dialog closes, unanswered, when the page is left. What the user was asked for himself
// outlives pages, until he signs out or somebody signs in; one of the program outlives that, too.
enum class ModalOwner { Page, Account, Program };

// What comes by itself takes no press at first, and does not take the keyboard from who is typing.
enum class ModalCause { User, Itself };

// One dialog from the call until its end. The first answer counts; an invalid one says that the
// user closed it.
class ModalRequest : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("Modals makes them")
  Q_PROPERTY(QVariant content MEMBER content CONSTANT)
  Q_PROPERTY(QVariantMap properties MEMBER properties CONSTANT)
  Q_PROPERTY(bool dismissible MEMBER dismissible CONSTANT)
  Q_PROPERTY(bool ofPage MEMBER ofPage CONSTANT)
 public:
  ~ModalRequest() override;
  Q_INVOKABLE void finish(const QVariant& answer = {}) { end(answer); }
  // Its page is left or its window gone: nobody has answered, not even by closing it.
  void abandon() { end(std::nullopt); }
  // There is nothing to answer any more: its dialog closes.
  void drop();
  bool isOpen() const { return done != nullptr; }
  // The first window that claims a request shows it, and releases it when its dialog is gone.
  Q_INVOKABLE bool claim() { return !std::exchange(claimed, true); }
  Q_INVOKABLE void release() { deleteLater(); }

  QVariant content;  // a component, or the address of one
  QVariantMap properties;
  bool dismissible = true;
  bool ofPage = true;
  bool claimed = false;
  using Done = std::function<void(const std::optional<QVariant>& answer)>;
  Done done;

 Q_SIGNALS:
  void ended();
  void dropped();

 private:
  void end(const std::optional<QVariant>& answer);
};

class Modals : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  static Modals& instance();
  static Modals* create(QQmlEngine*, QJSEngine*);

  // The content closes the dialog with its signal finished(answer). The future is cancelled when
  // the question ends without its user, so that kit::arrival() brings nothing.
  QFuture<QVariant> show(const QVariant& content, const QVariantMap& properties = {},
                         bool dismissible = true, ModalOwner owner = ModalOwner::Page);

  Q_INVOKABLE void show(const QVariant& content, const QVariantMap& properties,
                        const QJSValue& done, bool dismissible = true);
  // {title, body, confirmLabel, cancelLabel, kind}; `done` gets true, false (cancelled) or
  // undefined (closed).
  Q_INVOKABLE void confirm(const QVariantMap& properties, const QJSValue& done);
  // {title, label, maximumLength, body, heroIcon, initialValue, confirmLabel}; `done` gets the
  // trimmed text or undefined.
  Q_INVOKABLE void textInput(const QVariantMap& properties, const QJSValue& done);

  // Calls `leave`; first asks whoever would lose something by it.
  Q_INVOKABLE void leave(bool unsaved, const QJSValue& leave);
  // Asks before something is lost; whoever drops the question gets a no.
  QPointer<ModalRequest> askToLeave(ModalCause cause, std::function<void(bool leaves)> answer);

  // Closes, unanswered, everything that opened from the page that is being left.
  Q_INVOKABLE void leavePage() {
    Q_EMIT questionsDropped();
    Q_EMIT pageLeft();
  }

 Q_SIGNALS:
  // A signal of its own: of the same one QML hears before C++ does, and a dialog that closes then
  // has answered like one that its user closes.
  void questionsDropped();
  void accountLeft();
  void pageLeft();
  // The window's AppOverlay shows it.
  void requested(ui::ModalRequest* request);
  // Something comes up over the page by itself, as a call does.
  void cameUnasked();

 private:
  Modals() = default;
  QPointer<ModalRequest> request(const QVariant& content, const QVariantMap& properties,
                                 bool dismissible, ModalOwner owner, ModalRequest::Done done);

  QList<QPointer<ModalRequest>> shown_;  // the latest last
};

QFuture<std::optional<bool>> showAppConfirm(const QString& title, const QString& body,
                                            const QString& confirmLabel,
                                            AppModalKind::Value kind = AppModalKind::Info,
                                            ModalCause cause = ModalCause::User);

// A message with one button; done when it is closed.
QFuture<QVariant> showAppNotice(const QString& title, const QString& body,
                                ModalCause cause = ModalCause::User,
                                ModalOwner owner = ModalOwner::Page);

struct TextInput {
  QString title;
  QString label;
  int maximumLength = 100;
  QString body;
  QString heroIcon;
  QString initialValue;
  QString confirmLabel;
  ModalOwner owner = ModalOwner::Page;
};
QFuture<std::optional<QString>> showAppTextInput(const TextInput& input);

}  // namespace ui
