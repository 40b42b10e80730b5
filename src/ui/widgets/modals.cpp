#include "ui/widgets/modals.h"

#include <memory>
#include <QPromise>
#include <QUrl>

#include "l10n/localization.h"

namespace ui {
namespace {

QVariant ownDialog(const char* name) {
  return QUrl(QStringLiteral("qrc:/qt-project.org/imports/Palvora/Widgets/") + QLatin1String(name) +
              QStringLiteral(".qml"));
}

std::pair<QString, QVariant> isUnasked(ModalCause cause) {
  return {QStringLiteral("unasked"), cause == ModalCause::Itself};
}

template <typename T>
QFuture<std::optional<T>> answerAs(const QFuture<QVariant>& future) {
  return QFuture<QVariant>(future)
      .then([](const QVariant& answer) -> std::optional<T> {
        return answer.isValid() ? std::optional<T>(answer.value<T>()) : std::nullopt;
      })
      .onCanceled([] { return std::optional<T>(); });
}

ModalRequest::Done calling(const QJSValue& function) {
  return [function](const std::optional<QVariant>& given) {
    if (!function.isCallable()) return;
    const QVariant answer = given.value_or(QVariant());
    QJSValue argument;
    if (answer.typeId() == QMetaType::Bool)
      argument = QJSValue(answer.toBool());
    else if (answer.typeId() == QMetaType::QString)
      argument = QJSValue(answer.toString());
    else if (answer.typeId() == QMetaType::Int || answer.typeId() == QMetaType::Double)
      argument = QJSValue(answer.toDouble());
    else if (answer.isValid())
      argument = answer.value<QJSValue>();
    const QJSValue result = function.call({argument});
    if (!result.isError()) return;
    qWarning("%s:%d: %s", qUtf8Printable(result.property(QStringLiteral("fileName")).toString()),
             result.property(QStringLiteral("lineNumber")).toInt(),
             qUtf8Printable(result.toString()));
  };
}

}  // namespace

ModalRequest::~ModalRequest() { abandon(); }

void ModalRequest::end(const std::optional<QVariant>& answer) {
  const auto once = std::exchange(done, nullptr);
  if (!once) return;
  once(answer);
  Q_EMIT ended();
}

void ModalRequest::drop() {
  abandon();
  Q_EMIT dropped();
}

Modals& Modals::instance() {
  static Modals modals;
  return modals;
}

Modals* Modals::create(QQmlEngine*, QJSEngine*) {
  QJSEngine::setObjectOwnership(&instance(), QJSEngine::CppOwnership);
  return &instance();
}

QPointer<ModalRequest> Modals::request(const QVariant& content, const QVariantMap& properties,
                                       bool dismissible, ModalOwner owner,
                                       ModalRequest::Done done) {
  auto request = std::make_unique<ModalRequest>();
  request->content = content;
  request->properties = properties;
  request->dismissible = dismissible;
  request->ofPage = owner == ModalOwner::Page;
  request->done = std::move(done);
  QJSEngine::setObjectOwnership(request.get(), QJSEngine::CppOwnership);
  if (request->ofPage)
    connect(this, &Modals::questionsDropped, request.get(), &ModalRequest::abandon);
  if (owner == ModalOwner::Account)
    connect(this, &Modals::accountLeft, request.get(), &ModalRequest::drop);
  Q_EMIT requested(request.get());
  // Without a window there is nobody to ask: the request ends here, unanswered.
  if (!request->claimed) return nullptr;
  return shown_.emplaceBack(request.release());
}

QFuture<QVariant> Modals::show(const QVariant& content, const QVariantMap& properties,
                               bool dismissible, ModalOwner owner) {
  auto promise = std::make_shared<QPromise<QVariant>>();
  promise->start();
  request(content, properties, dismissible, owner, [promise](const auto& answer) {
    if (answer)
      promise->addResult(*answer);
    else
      promise->future().cancel();
    promise->finish();
  });
  return promise->future();
}

void Modals::show(const QVariant& content, const QVariantMap& properties, const QJSValue& done,
                  bool dismissible) {
  request(content, properties, dismissible, ModalOwner::Page, calling(done));
}

void Modals::confirm(const QVariantMap& properties, const QJSValue& done) {
  request(ownDialog("AppConfirm"), properties, true, ModalOwner::Page, calling(done));
}

void Modals::textInput(const QVariantMap& properties, const QJSValue& done) {
  request(ownDialog("AppTextInput"), properties, true, ModalOwner::Page, calling(done));
}

void Modals::leave(bool unsaved, const QJSValue& leave) {
  const auto go = calling(leave);
  if (!unsaved) return go({});
  askToLeave(ModalCause::User, [go](bool leaves) {
    if (leaves) go({});
  });
}

QPointer<ModalRequest> Modals::askToLeave(ModalCause cause,
                                          std::function<void(bool leaves)> answer) {
  shown_.removeIf([](const auto& one) { return !one || !one->isOpen(); });
  const auto left = shown_.isEmpty() ? nullptr : shown_.last();
  const auto texts = l10n::texts();
  const auto question =
      request(ownDialog("AppConfirm"),
              {{QStringLiteral("title"), texts.meeting_discardChangesTitle()},
               {QStringLiteral("body"), texts.meeting_discardChangesMessage()},
               {QStringLiteral("confirmLabel"), texts.commonDiscard()},
               {QStringLiteral("cancelLabel"), texts.meeting_keepEditing()},
               {QStringLiteral("kind"), int(AppModalKind::Destructive)},
               isUnasked(cause)},
              true, ModalOwner::Page,
              [answer = std::move(answer)](const auto& sure) { answer(sure && sure->toBool()); });
  // A dialog that ends by itself meanwhile, as its form was sent, leaves nothing to ask.
  if (left && question) connect(left, &ModalRequest::ended, question, &ModalRequest::drop);
  return question;
}

QFuture<std::optional<bool>> showAppConfirm(const QString& title, const QString& body,
                                            const QString& confirmLabel, AppModalKind::Value kind,
                                            ModalCause cause) {
  return answerAs<bool>(Modals::instance().show(ownDialog("AppConfirm"),
                                                {{QStringLiteral("title"), title},
                                                 {QStringLiteral("body"), body},
                                                 {QStringLiteral("confirmLabel"), confirmLabel},
                                                 {QStringLiteral("kind"), int(kind)},
                                                 isUnasked(cause)}));
}

QFuture<QVariant> showAppNotice(const QString& title, const QString& body, ModalCause cause,
                                ModalOwner owner) {
  return Modals::instance().show(
      ownDialog("AppNotice"),
      {{QStringLiteral("title"), title}, {QStringLiteral("body"), body}, isUnasked(cause)}, true,
      owner);
}

QFuture<std::optional<QString>> showAppTextInput(const TextInput& input) {
  return answerAs<QString>(
      Modals::instance().show(ownDialog("AppTextInput"),
                              {{QStringLiteral("title"), input.title},
                               {QStringLiteral("label"), input.label},
                               {QStringLiteral("maximumLength"), input.maximumLength},
                               {QStringLiteral("body"), input.body},
                               {QStringLiteral("heroIcon"), input.heroIcon},
                               {QStringLiteral("initialValue"), input.initialValue},
                               {QStringLiteral("confirmLabel"), input.confirmLabel}},
                              true, input.owner));
}

}  // namespace ui
