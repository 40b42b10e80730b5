#include "link_preview_model.h"

#include "kit/uri.h"

namespace ui {

void LinkPreviewModel::start() {
  follow(providers::chatLinkPreviewProvider(meetingId_, link_), [this](const auto& preview) {
    if (!preview.data()) return;
    preview_ = *preview.data();
    Q_EMIT changed();
  });
}

QString LinkPreviewModel::site() const {
  if (known() && preview_->siteName) return *preview_->siteName;
  const auto uri = kit::Uri::parse(link_);
  return uri && !uri->host.isEmpty() ? uri->host : link_;
}

QString LinkPreviewModel::picture() const {
  const QString address = known() ? preview_->imageUrl.value_or(QString()) : QString();
  return kit::isWebAddress(address) ? address : QString();
}

}  // namespace ui
