#include "attachment_model.h"

#include <algorithm>

#include "config/env_config.h"
#include "kit/uri.h"
#include "l10n/localization.h"
#include "l10n/sizes.h"
#include "platform/file_hand_over.h"
#include "providers/chat/chat_history.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

// What others send must not lead to files of this computer.
QString webAddress(const QString& address) {
  return kit::isWebAddress(address) ? address : QString();
}

bool containsAny(const QString& text, const QStringList& words) {
  return std::ranges::any_of(words, [&](const QString& word) { return text.contains(word); });
}

}  // namespace

QString fileSizeText(std::int64_t bytes) {
  constexpr std::int64_t kilo = 1024, mega = kilo * kilo;
  return l10n::sizeText(
      bytes < kilo   ? QString::number(bytes) + u" B"_s
      : bytes < mega ? QString::number((bytes + kilo / 2) / kilo) + u" KB"_s
                     : QString::number(static_cast<double>(bytes) / mega, 'f', 1) + u" MB"_s);
}

QString fileIcon(const QString& mimeType) {
  static const std::pair<QStringList, QString> icons[] = {
      {{u"video/"_s}, u"file-video"_s},
      {{u"audio/"_s}, u"file-audio"_s},
      {{u"application/pdf"_s}, u"file-pdf"_s},
      {{u"word"_s, u"document"_s}, u"file-doc"_s},
      {{u"sheet"_s, u"excel"_s}, u"file-xls"_s},
      {{u"presentation"_s, u"powerpoint"_s}, u"file-ppt"_s},
      {{u"zip"_s, u"compressed"_s, u"rar"_s}, u"file-zip"_s},
  };
  for (const auto& [words, icon] : icons)
    if (containsAny(mimeType, words)) return icon;
  return u"file"_s;
}

bool isOfficeDocument(const QString& mimeType, const QString& fileName) {
  static const QStringList endings{u"doc"_s, u"docx"_s, u"xls"_s, u"xlsx"_s, u"ppt"_s, u"pptx"_s};
  return containsAny(mimeType,
                     {u"officedocument"_s, u"msword"_s, u"ms-excel"_s, u"ms-powerpoint"_s}) ||
         (fileName.contains(u'.') && endings.contains(fileName.section(u'.', -1).toLower()));
}

void AttachmentModel::start() {
  Q_EMIT changed();
  if (!eager_) return;
  if (!isStored()) {
    links_ = uploaded();
    return Q_EMIT changed();
  }
  const auto take = [this](const auto*, const auto& links) {
    if (links.isLoading()) return;
    // What is shown already stays.
    failed_ = links.hasError() && !links_;
    if (const auto& found = links.data()) links_ = of(*found);
    Q_EMIT changed();
  };
  keep(container().subscribe(providers::chatAttachmentLinksProvider(id(), meetingId_), take,
                             kit::Fire::atOnceToo));
}

void AttachmentModel::askAnew() {
  if (!std::exchange(askedAnew_, true) && isStored())
    container().invalidate(providers::chatAttachmentLinksProvider(id(), meetingId_));
}

// Still being sent: its addresses came with the upload.
AttachmentModel::Links AttachmentModel::uploaded() const {
  const QString view = attachment_[u"url"_s].toString();
  const QString download = attachment_[u"downloadUrl"_s].toString();
  return {view, download.isEmpty() ? view : download, {}};
}

AttachmentModel::Links AttachmentModel::of(const providers::ChatAttachmentLinks& links) {
  return {links.viewUrl.value_or(QString()), links.downloadUrl.value_or(QString()),
          links.thumbnailUrl.value_or(QString())};
}

QString AttachmentModel::smallPicture() const {
  if (!links_) return {};
  return webAddress(links_->thumbnail.isEmpty() ? links_->view : links_->thumbnail);
}
QString AttachmentModel::viewUrl() const { return links_ ? webAddress(links_->view) : QString(); }

QString AttachmentModel::iconName() const {
  return fileIcon(attachment_[u"mimeType"_s].toString());
}

QString AttachmentModel::sizeText() const {
  const QVariant size = attachment_[u"sizeBytes"_s];
  return size.isValid() ? fileSizeText(size.toLongLong()) : QString();
}

void AttachmentModel::bring(Choice choice, Use use) {
  if (!opening_)
    kit::spawn(ask(std::move(choice), std::move(use)), u"[chat] the address of a file"_s);
}

// Access can be lost, and links age: each time there are new ones. Whoever looks at something else
// meanwhile gets his file all the same.
kit::Task<> AttachmentModel::ask(Choice choice, Use use) {
  const auto open = life();
  opening_ = true;
  Q_EMIT changed();
  Links links = uploaded();
  if (isStored()) {
    links = {};
    try {
      const auto found = co_await providers::attachmentLinks(container(), id(), meetingId_);
      links = of(found);
    } catch (const std::exception&) {
      kit::logInfo(u"[chat] no address of a file: "_s + kit::currentErrorText());
    }
  }
  if (open) {
    opening_ = false;
    Q_EMIT changed();
  }
  const QString address = webAddress(choice(links));
  if (address.isEmpty())
    showAppToast(l10n::texts().chat_accessDenied());
  else
    use(address);
}

void AttachmentModel::open() {
  const QString type = attachment_[u"mimeType"_s].toString();
  const bool office = isOfficeDocument(type, fileName());
  const bool inBrowser = office || type == u"application/pdf" || type.startsWith(u"text/");
  const auto choose = [inBrowser](const Links& links) {
    const auto& [wanted, other] =
        inBrowser ? std::tie(links.view, links.download) : std::tie(links.download, links.view);
    return wanted.isEmpty() ? other : wanted;
  };
  bring(choose, [office](const QString& url) {
    const QString viewer = config::EnvConfig::current().officeViewerBaseUrl;
    platform::openWebAddress(office && !viewer.isEmpty()
                                 ? viewer + u"/op/view.aspx?src="_s + kit::encodeSegment(url)
                                 : url);
  });
}

void AttachmentModel::download() { bring(&Links::download, platform::downloadFileFromUrl); }

void AttachmentModel::play() {
  bring(&Links::view, [this, open = life()](const QString& url) {
    if (open) Q_EMIT playable(url);
  });
}

}  // namespace ui
