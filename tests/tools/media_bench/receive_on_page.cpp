#include <map>

#include <QQmlApplicationEngine>
#include <QQuickItem>
#include <QQuickWindow>
#include <QTest>

#include "kit/tasks.h"
#include "media/video_item/video_view.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"
#include "providers/joining/join_values.h"
#include "receivers.h"
#include "services/media/media_client_provider.h"
#include "storage/storage_service.h"
#include "ui/model/page_model.h"
#include "ui/theme/app_colors.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace media_bench {

namespace {

// A guest of the meeting who looks at himself before he goes in, with camera and microphone on.
class Visitor {
 public:
  explicit Visitor(Eyes eyes) : eyes_(std::move(eyes)) {
    ui::applyTheme(*qGuiApp);
    ui::provideContainer(engine_, container_);
    engine_.setInitialProperties({{u"width"_s, 1280}, {u"height"_s, 800}});
    engine_.load(QUrl(u"qrc:/qt-project.org/imports/Palvora/Shot/PageWindow.qml"_s));
    window_ = qobject_cast<QQuickWindow*>(engine_.rootObjects().value(0));
    if (!window_) qFatal("the window did not load");
    QObject::connect(window_, &QQuickWindow::frameSwapped, window_, [this] { look(); });
  }

  kit::Task<> visit(QString meeting) {
    while (isBusy()) co_await kit::sleep(*clock_, 10ms);
    container_.set(providers::joinValuesProvider(meeting), {.guestName = u"Visitor"_s});
    container_.read(providers::appRouterProvider)->go(u"/room/%1/preview"_s.arg(meeting));
    for (const auto& button : {u"Camera"_s, u"Microphone"_s}) co_await click(button);
    // Time to look at one's hair.
    co_await kit::sleep(*clock_, 2s);
    co_await click(u"Join"_s);
  }

 private:
  bool isBusy() const {
    const auto state = container_.read(providers::authNotifierProvider);
    return state.isInitial() || state.isLoading();
  }

  kit::Task<> click(QString text) {
    const QQuickItem* button = nullptr;
    while (!(button = find(window_->contentItem(), text))) co_await kit::sleep(*clock_, 10ms);
    const auto middle = button->mapToScene({button->width() / 2, button->height() / 2}).toPoint();
    if (text == u"Join"_s) eyes_.joining();
    isJoining_ = text == u"Join"_s;
    QTest::mouseClick(window_, Qt::LeftButton, {}, middle);
  }

  static const QQuickItem* find(const QQuickItem* item, const QString& text) {
    if (!item->isVisible()) return nullptr;
    if (item->inherits("QQuickAbstractButton") && item->isEnabled() &&
        item->property("text") == text)
      return item;
    for (const auto* child : item->childItems())
      if (const auto* found = find(child, text)) return found;
    return nullptr;
  }

  // After each frame of the window: whose picture is in it for the first time.
  void look() {
    if (isJoining_) lookFor(*window_->contentItem());
  }
  void lookFor(const QQuickItem& item) {
    const auto* const view = qobject_cast<const media::VideoView*>(&item);
    if (view && view->hasPicture()) {
      const auto& track = view->source().track();
      if (dynamic_cast<const media::RemoteTrack*>(track.get()) && !seen_.contains(track)) {
        eyes_.picture();
        seen_[track] = track->pictures().listen([this](const auto&) { eyes_.picture(); });
      }
    }
    for (const auto* child : item.childItems()) lookFor(*child);
  }

  Eyes eyes_;
  const std::shared_ptr<kit::Clock> clock_ = std::make_shared<kit::SystemClock>();
  kit::Container container_{
      {kit::overrideWith(services::storageServiceProvider,
                         [](kit::Ref) { return services::StorageService::inMemory(); }),
       kit::overrideWith(services::mediaClientProvider, [](kit::Ref) {
         return media::createMediaClient(media::DeviceSet::synthetic);
       })}};
  QQmlApplicationEngine engine_;
  QQuickWindow* window_ = nullptr;
  bool isJoining_ = false;
  std::map<std::shared_ptr<media::Track>, media::Tap> seen_;
};

}  // namespace

void receiveOnPage(const Place& place, Eyes eyes) {
  static Visitor visitor(std::move(eyes));
  kit::spawn(visitor.visit(place.meeting), u"the visit"_s);
}

}  // namespace media_bench
