#include "composer_model.h"

#include <algorithm>

#include <QClipboard>
#include <QGuiApplication>
#include <QPointer>

#include "core/utils/avatar_utils.h"
#include "l10n/localization.h"
#include "message_text.h"
#include "providers/chat/composer_keys.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

constexpr qsizetype mostSuggestions = 6;
constexpr qsizetype longestQuery = 40;

}  // namespace

ComposerModel::ComposerModel(QObject* parent)
    : QObject(parent),
      uploads_([](const Upload& upload) { return upload.number; },
               {{"name", [](const Upload& upload) { return QVariant(upload.file.name); }},
                {"preview", [](const Upload& upload) { return QVariant(upload.file.preview); }},
                {"done", [](const Upload& upload) { return QVariant(upload.done); }},
                {"failed", [](const Upload& upload) { return QVariant(upload.failed); }}}) {
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this,
          &ComposerModel::changed);
}

void ComposerModel::setConversation(const std::optional<QString>& peer) {
  const bool isOther = std::exchange(peer_, peer) != peer;
  if (!text_.isEmpty()) {
    keepUnsent();
  } else if (chat_->unsent.recipientChatId == peer && !chat_->unsent.text.isEmpty()) {
    const QString text = mentions_.fromMarkup(chat_->unsent.text);
    rewrite(text, text.size());
  }
  if (!isOther) return;
  // An answer belongs to the conversation of its question.
  if (aboutKind_ == About::reply && chat_->state().peerOf(*aboutMessage_) != peer) {
    aboutKind_ = About::nothing;
    aboutMessage_.reset();
  }
  Q_EMIT changed();
}

// The message above the text

QString ComposerModel::placeholder() const {
  const auto texts = l10n::texts();
  return peer_ && chat_ ? texts.chat_messagePeerHint(chat_->state().peerName(*peer_))
                        : texts.chat_messageEveryone();
}

QString ComposerModel::about() const {
  return aboutKind_ == About::reply  ? u"reply"_s
         : aboutKind_ == About::edit ? u"edit"_s
                                     : QString();
}

QString ComposerModel::aboutTitle() const {
  if (aboutKind_ == About::reply) return l10n::texts().chat_replyingTo(aboutMessage_->senderName);
  return aboutKind_ == About::edit ? l10n::texts().chat_editing() : QString();
}

QString ComposerModel::aboutLine() const {
  return aboutMessage_ ? lineOf(*aboutMessage_) : QString();
}

void ComposerModel::reply(const Message& message) {
  if (aboutKind_ == About::edit) clear();
  aboutKind_ = About::reply;
  aboutMessage_ = message;
  Q_EMIT changed();
  Q_EMIT focusWanted();
}

void ComposerModel::edit(const Message& message) {
  aboutKind_ = About::edit;
  aboutMessage_ = message;
  const QString text = mentions_.fromMarkup(message->content);
  Q_EMIT changed();
  rewrite(text, text.size());
}

void ComposerModel::endAbout() {
  if (aboutKind_ == About::edit) clear();
  aboutKind_ = About::nothing;
  aboutMessage_.reset();
  Q_EMIT changed();
  Q_EMIT focusWanted();
}

// The text

void ComposerModel::edited(const QString& text, int caret) {
  mentions_.follow(text, caret);
  text_ = text;
  caret_ = caret;
  keepUnsent();
  suggest();
}

void ComposerModel::keepUnsent() const {
  if (aboutKind_ != About::edit) chat_->unsent = {peer_, mentions_.toMarkup()};
}

void ComposerModel::rewrite(const QString& text, qsizetype caret) {
  edited(text, static_cast<int>(caret));
  Q_EMIT rewritten(text, static_cast<int>(caret));
  Q_EMIT focusWanted();
}

void ComposerModel::clear() {
  mentions_.clear();
  rewrite({}, 0);
}

bool ComposerModel::press(int key, int modifiers, int start, int end) {
  using providers::ComposerKeyAction;
  constexpr int counted =
      Qt::ShiftModifier | Qt::AltModifier | Qt::ControlModifier | Qt::MetaModifier;
  switch (providers::decideComposerKey(modifiers & counted, key)) {
    case ComposerKeyAction::sendMessage:
      send();
      return true;
    case ComposerKeyAction::insertNewline:
      insert(u"\n"_s, start, end);
      return true;
    case ComposerKeyAction::passThrough:
      break;
  }
  return false;
}

void ComposerModel::insert(const QString& text, int start, int end) {
  const auto value = providers::insertTextAt({text_, start, end}, text);
  rewrite(value.text, value.selectionEnd);
}

void ComposerModel::send() {
  if (text_.trimmed().isEmpty()) return;
  const QString content = mentions_.toMarkup();
  if (aboutKind_ == About::edit) {
    // Without a line the change stays here to be sent later.
    if (!chat_->editMessage(aboutMessage_->id.value_or(0), content))
      return showAppToast(l10n::texts().room_youAreOffline());
  } else {
    chat_->send({.text = content, .recipientChatId = peer_, .replyTo = aboutMessage_});
  }
  aboutKind_ = About::nothing;
  aboutMessage_.reset();
  clear();
  Q_EMIT changed();
  Q_EMIT sent();
}

// Mentions

std::optional<ComposerModel::Query> ComposerModel::mentionBeingTyped() const {
  const auto before = QStringView(text_).first(std::min(caret_, text_.size()));
  const auto at = before.lastIndexOf(u'@');
  if (at < 0 || (at > 0 && !before[at - 1].isSpace())) return std::nullopt;
  const auto name = before.sliced(at + 1);
  if (name.size() > longestQuery || std::ranges::any_of(name, [](QChar c) { return c.isSpace(); }))
    return std::nullopt;
  return Query{at, name.toString()};
}

QList<providers::ChatPerson> ComposerModel::suggested() const {
  const auto query = mentionBeingTyped();
  if (!query || !people) return {};
  auto fitting = people();
  fitting.removeIf(
      [&](const auto& person) { return !person.name.contains(query->name, Qt::CaseInsensitive); });
  return fitting.first(std::min(mostSuggestions, fitting.size()));
}

void ComposerModel::suggest() {
  QVariantList list;
  for (const auto& person : suggested())
    list += QVariantMap{{u"name"_s, person.name}, {u"initials"_s, core::initialsOf(person.name)}};
  // The same list again would be drawn anew, under the pointer that presses it.
  if (std::exchange(suggestions_, list) != list) Q_EMIT suggestionsChanged();
}

void ComposerModel::pickSuggestion(int index) {
  const auto query = mentionBeingTyped();
  const auto people = suggested();
  if (!query || index < 0 || index >= people.size()) return;
  const auto& person = people[index];
  const QString mention = u'@' + person.name + u' ';
  QString text = text_;
  text.replace(query->at, caret_ - query->at, mention);
  const auto caret = query->at + mention.size();
  edited(text, static_cast<int>(caret));
  mentions_.add(query->at, person.name, person.chatId);
  rewrite(text, caret);
}

// Files

void ComposerModel::attach(const QList<QUrl>& files) { upload(readFiles(files)); }

bool ComposerModel::paste() {
  const auto files = readClipboard(QGuiApplication::clipboard()->mimeData());
  upload(files);
  return !files.isEmpty();
}

void ComposerModel::upload(const QList<OutgoingFile>& files) {
  if (files.isEmpty() || uploading_ || aboutKind_ == About::edit) return;
  kit::spawn(run(this, files), u"[chat] sending files"_s);
}

// One message for all files, to whom and about what it was when they were chosen.
kit::Task<> ComposerModel::run(QPointer<ComposerModel> self, QList<OutgoingFile> files) {
  const auto chat = self->chat_;
  const auto recipient = self->peer_;
  const auto repliedTo = self->aboutMessage_;
  QList<Upload> tray;
  for (int i = 0; i < files.size(); ++i) tray += {i, files[i]};
  self->uploading_ = true;
  self->uploads_.setRows(tray);
  Q_EMIT self->changed();

  QList<data::ChatAttachmentDraft> drafts;
  for (auto& upload : tray) {
    const auto draft =
        co_await chat->uploadAttachment(upload.file.bytes, upload.file.name, upload.file.mimeType);
    if (!self) co_return;
    if (draft) drafts += *draft;
    upload.done = draft.has_value();
    upload.failed = !draft;
    self->uploads_.setRows(tray);
  }
  self->finishUpload(drafts, recipient, repliedTo);
}

void ComposerModel::finishUpload(const QList<data::ChatAttachmentDraft>& drafts,
                                 const std::optional<QString>& recipient,
                                 const Message& repliedTo) {
  uploading_ = false;
  uploads_.setRows({});
  Q_EMIT changed();
  if (drafts.isEmpty()) return showAppToast(l10n::texts().chat_uploadFailed());
  const bool pictures = std::ranges::all_of(drafts, &data::ChatAttachmentDraft::isImage);
  // What is written by now for somebody else, or as a change, is no caption.
  const bool captioned = recipient == peer_ && aboutKind_ != About::edit;
  chat_->send({.text = captioned ? mentions_.toMarkup() : QString(),
               .recipientChatId = recipient,
               .replyTo = repliedTo,
               .contentType = pictures ? u"IMAGE"_s : u"FILE"_s,
               .attachments = drafts});
  if (!captioned) return;
  aboutKind_ = About::nothing;
  aboutMessage_.reset();
  clear();
  Q_EMIT changed();
  Q_EMIT sent();
}

}  // namespace ui
