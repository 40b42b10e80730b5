#include "screen_share_model.h"

#include <QGuiApplication>

#include "data/repositories/meeting_repository.h"
#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/devices/screen_sharing.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/rights.h"
#include "providers/room_session/room_notifier.h"
#include "providers/whiteboard/whiteboard_controller.h"
#include "screen_choice.h"
#include "services/media/media_client_provider.h"
#include "share_errors.h"
#include "ui/room/layout/person.h"
#include "ui/room/layout/stage_choice.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

QFuture<QVariant> showDialog(const QString& name) {
  return Modals::instance().show(
      QUrl(u"qrc:/qt-project.org/imports/Palvora/ScreenShare/"_s + name + u".qml"_s));
}

kit::Task<std::optional<QString>> presentId(std::shared_ptr<media::MediaClient> client,
                                            ScreenChoice choice) {
  try {
    const auto present = co_await client->screenSources(choice.source.kind, {});
    co_return findAgain(choice, present);
  } catch (const std::exception&) {
    kit::logWarning(u"[screenshare] looking again failed: "_s + kit::currentErrorText());
  }
  co_return choice.source.id;  // opening it tells whether it is there
}

}  // namespace

void ScreenShareModel::start() {
  const auto look = [this](const auto&) { refresh(); };
  follow(providers::roomNotifierProvider, look);
  follow(providers::mayProvider(providers::Act::shareScreen), look);
  const int lost = container().read(providers::screenSourceLostProvider).number;
  // He has closed it in another program, and reads this when he is back.
  follow(providers::screenSourceLostProvider, [lost](const kit::News<>& news) {
    if (news.number != lost)
      Toasts::instance().showInTurn(l10n::texts().room_shareSourceClosed(), 5000);
  });
}

void ScreenShareModel::refresh() {
  sharing_ = container().read(providers::roomNotifierProvider).isScreenShareEnabled();
  allowed_ = container().read(providers::mayProvider(providers::Act::shareScreen));
  Q_EMIT changed();
}

std::optional<ScreenShareModel::Sharer> ScreenShareModel::otherSharer() const {
  auto people = container().read(providers::roomNotifierProvider).participants();
  std::erase_if(people, &media::Participant::isLocal);
  const auto* const other = room_layout::activeScreenSharer(
      people, container().read(providers::currentScreenSharerProvider));
  if (!other) return std::nullopt;
  return Sharer{other->identity, room_layout::displayNameOf(*other)};
}

bool ScreenShareModel::isActive() const {
  return container().read(providers::screenSharingProvider)->isScreenShareActive();
}

void ScreenShareModel::press() {
  if (!std::exchange(busy_, true)) handle().detach();
}

kit::Task<> ScreenShareModel::handle() {
  const auto open = life();
  try {
    if (isActive())
      co_await manage();
    else
      co_await begin();
  } catch (const std::exception&) {
    if (open) showAppToast(shareErrorText(std::current_exception()));
  }
  if (open) busy_ = false;
}

kit::Task<> ScreenShareModel::begin() {
  providers::demand(container(), providers::Act::shareScreen);
  const auto other = otherSharer();
  if (!other)
    co_await share();
  else if (container().read(providers::effectiveHostProvider))
    co_await takeOver(*other);
  else
    showAppToast(l10n::texts().room_shareBusy(other->name));
}

// Whoever else shares is stopped only once the own share is there.
kit::Task<> ScreenShareModel::takeOver(Sharer other) {
  const auto open = life();
  const auto texts = l10n::texts();
  const auto answer = co_await kit::arrival(showAppConfirm(texts.room_shareTakeOverTitle(),
                                                           texts.room_shareTakeOverBody(other.name),
                                                           texts.room_shareTakeOverConfirm()));
  if (answer.value_or(std::nullopt) != true || !open) co_return;
  const auto before = container().read(providers::screenShareOrderProvider);
  co_await share(before);
  if (!open || !isActive()) co_return;
  const auto chatToken = container().read(providers::roomNotifierProvider).chatToken();
  const auto service = container().read(data::meetingRepositoryProvider);
  const QString meetingId = meetingId_;
  std::vector<kit::Task<>> ends;
  for (const auto& sharer : container().read(providers::screenShareOrderProvider))
    if (before.contains(sharer))
      ends.push_back(service->stopParticipantScreenShare(meetingId, sharer, chatToken));
  bool goesOn = false;
  for (auto& end : ends) {
    try {
      co_await end;
    } catch (const std::exception&) {
      kit::logWarning(u"[screenshare] another share goes on: "_s + kit::currentErrorText());
      goesOn = true;
    }
  }
  if (open && goesOn) showAppToast(texts.room_shareTakeOverFailed());
}

kit::Task<> ScreenShareModel::manage() {
  const auto open = life();
  const auto answer = co_await kit::arrival(showDialog(u"ShareSheet"_s));
  const QString wish = answer.value_or(QVariant()).toString();
  if (!open) co_return;
  if (wish == u"change")
    co_await change();
  else if (wish == u"stop")
    co_await end();
}

// Nothing is shared while the user chooses: the dialog would be seen.
kit::Task<> ScreenShareModel::change() {
  const auto open = life();
  const auto sharing = container().read(providers::screenSharingProvider);
  const auto clock = container().read(kit::clockProvider);
  try {
    co_await sharing->setScreenShareEnabled(false);
  } catch (const std::exception&) {
    kit::logWarning(u"[screenshare] the former share did not end: "_s + kit::currentErrorText());
  }
  co_await kit::sleep(*clock, 300ms);
  // Somebody may have taken over meanwhile.
  if (open) co_await begin();
}

kit::Task<> ScreenShareModel::end() {
  const auto open = life();
  const auto sharing = container().read(providers::screenSharingProvider);
  try {
    co_await sharing->setScreenShareEnabled(false);
  } catch (const std::exception&) {
    kit::logWarning(u"[screenshare] "_s + kit::currentErrorText());
    if (open) showAppToast(l10n::texts().room_unableToStopScreenShare());
  }
}

kit::Task<> ScreenShareModel::share(QStringList replaced) {
  const auto open = life();
  const auto client = container().read(services::mediaClientProvider);
  const auto chooser = client->screenChooser();
  QString problem;
  try {
    co_await shareChosen(client, replaced);
  } catch (const std::exception&) {
    problem = shareErrorText(std::current_exception());
  }
  if (chooser) chooser->giveUp();
  if (!open || problem.isEmpty()) co_return;
  // It may take 10 s to fail. Whoever has turned to what he shows by then reads no toast.
  const bool isHere = QGuiApplication::applicationState() == Qt::ApplicationActive;
  if (isHere && !Toasts::instance().isSuppressed())
    showAppToast(problem);
  else
    showAppNotice(problem, {}, ModalCause::Itself);
}

kit::Task<> ScreenShareModel::shareChosen(std::shared_ptr<media::MediaClient> client,
                                          QStringList replaced) {
  const auto open = life();
  const auto sharing = container().read(providers::screenSharingProvider);
  const bool desktopAsks = client->screenChooser() != nullptr;
  const QString dialog = desktopAsks ? u"DesktopChoice"_s : u"ScreenPicker"_s;
  const auto answer = co_await kit::arrival(showDialog(dialog));
  if (!open) co_return;
  const QVariant chosen = answer.value_or(QVariant());
  if (!chosen.canConvert<ScreenChoice>()) {
    if (desktopAsks) showAppToast(l10n::texts().room_shareNothingChosen());
    co_return;
  }
  if (const auto other = otherSharer(); other && !replaced.contains(other->identity))
    co_return showAppToast(l10n::texts().room_shareBusy(other->name));
  const auto choice = chosen.value<ScreenChoice>();
  std::optional<QString> id = choice.source.id;
  if (!desktopAsks) id = co_await presentId(client, choice);
  if (!id || id->isEmpty())
    throw media::MediaError("the chosen source is gone", media::MediaProblem::sourceGone);
  if (!open) co_return;
  co_await sharing->setScreenShareEnabled(true, id);
  if (!open) co_return;
  const auto board = container().read(providers::whiteboardNotifierProvider(meetingId_));
  if (board.isOpen() && !board.isAbandoned) showAppToast(l10n::texts().room_shareLater());
}

}  // namespace ui
