#include "link_preview_model.h"

#include "kit/text.h"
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
  const QString name = known() ? kit::plainLine(preview_->siteName.value_or(QString())) : QString();
  if (!name.isEmpty()) return name;
  const auto uri = kit::Uri::parse(link_);
  return uri && !uri->host.isEmpty() ? uri->host : link_;
}

QString LinkPreviewModel::picture() const {
  const QString address = known() ? preview_->imageUrl.value_or(QString()) : QString();
  return kit::isWebAddress(address) ? address : QString();
}

}  // namespace ui
