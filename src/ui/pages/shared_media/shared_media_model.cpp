#include "shared_media_model.h"

namespace ui {
namespace {

// The open views of a meeting's video, the newest last.
const kit::Family<kit::Cell<QList<const void*>>, QString> openViewsProvider{
    "sharedMediaViews", QList<const void*>(), kit::Keep::always};

}  // namespace

SharedMediaModel::~SharedMediaModel() {
  views_.cancel();
  const auto views = openViewsProvider(meetingId_);
  auto open = container().read(views);
  open.removeAll(this);
  container().set(views, open);
}

void SharedMediaModel::start() {
  const auto views = openViewsProvider(meetingId_);
  container().set(views, container().read(views) << this);
  views_ = container().subscribe(views, [this](const auto*, const QList<const void*>& open) {
    isInFront_ = open.isEmpty() || open.last() == this;
    Q_EMIT changed();
  });
  follow(providers::sharedMediaNotifierProvider(meetingId_),
         [this](const providers::SharedMediaState& state) {
           const QString provider = state.isActive() ? state.session->provider : QString();
           kind_ = provider == u"youtube" ? Video : provider == u"file" ? File : Nothing;
           isController_ = state.isLocalController();
           muted_ = state.isMuted;
           Q_EMIT changed();
         });
}

void SharedMediaModel::toggleMuted() {
  container().holder(providers::sharedMediaNotifierProvider(meetingId_))->setMuted(!muted_);
}

}  // namespace ui
