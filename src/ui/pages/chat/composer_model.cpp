#include "composer_model.h"

#include <algorithm>

#include <QClipboard>
#include <QGuiApplication>

#include "core/utils/avatar_utils.h"
#include "kit/text.h"
#include "l10n/localization.h"
#include "message_text.h"
#include "providers/chat/composer_keys.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

using providers::ChatUpload;

namespace {

constexpr qsizetype mostSuggestions = 6;
constexpr qsizetype longestQuery = 40;

}  // namespace

ComposerModel::ComposerModel(QObject* parent)
    : QObject(parent),
      uploads_(
          [](const Upload& upload) { return upload.number; },
          {{"name", [](const Upload& upload) { return QVariant(upload.file.name); }},
           {"preview", [](const Upload& upload) { return QVariant(upload.file.preview); }},
           {"done", [](const Upload& one) { return QVariant(one.file.state == ChatUpload::done); }},
           {"failed",
            [](const Upload& one) { return QVariant(one.file.state == ChatUpload::failed); }}}) {
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this,
          &ComposerModel::changed);
}

void ComposerModel::setConversation(const std::optional<QString>& peer) {
  // A text goes along to other conversations, also while it waits for the end of a correction.
  if (aboutKind_ == About::edit && peer != peer_ && chat_->unsent.recipientChatId == peer_)
    chat_->unsent = {peer, chat_->unsent.text, nullptr};
  peer_ = peer;
  // An answer belongs to the conversation of its question.
  if (aboutKind_ == About::reply && chat_->state().peerOf(*aboutMessage_) != peer) dropAbout();
  const auto& unsent = chat_->unsent;
  if (!text_.isEmpty())
    keepUnsent();
  else if (unsent.recipientChatId == peer && (!unsent.text.isEmpty() || unsent.replyTo))
    takeUnsent();
  Q_EMIT changed();
}

// The message above the text

QString ComposerModel::placeholder() const {
  const auto texts = l10n::texts();
  return peer_ && chat_ ? texts.chat_messagePeerHint(nameOf(*peer_)) : texts.chat_messageEveryone();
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
  if (aboutKind_ == About::edit) takeUnsent();
  aboutKind_ = About::reply;
  aboutMessage_ = message;
  keepUnsent();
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
  if (aboutKind_ == About::edit) return takeUnsent();
  dropAbout();
  keepUnsent();
  Q_EMIT focusWanted();
}

void ComposerModel::dropAbout() {
  aboutKind_ = About::nothing;
  aboutMessage_.reset();
  Q_EMIT changed();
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
  // Nothing does not take the place of what waits in another conversation.
  const bool isNothing = text_.isEmpty() && !aboutMessage_;
  if (aboutKind_ == About::edit || (isNothing && chat_->unsent.recipientChatId != peer_)) return;
  chat_->unsent = {peer_, mentions_.toMarkup(), aboutMessage_};
}

// What was written before a message was changed, or before the panel closed; perhaps nothing.
void ComposerModel::takeUnsent() {
  const bool belongsHere = chat_->unsent.recipientChatId == peer_;
  const auto unsent = belongsHere ? chat_->unsent : providers::UnsentText();
  aboutMessage_ = unsent.replyTo;
  aboutKind_ = aboutMessage_ ? About::reply : About::nothing;
  const QString text = mentions_.fromMarkup(unsent.text);
  rewrite(text, text.size());
  Q_EMIT changed();
}

void ComposerModel::rewrite(const QString& text, qsizetype caret) {
  edited(text, static_cast<int>(caret));
  Q_EMIT rewritten(text, static_cast<int>(caret));
  Q_EMIT focusWanted();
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
  const auto peer = aboutKind_ == About::edit ? chat_->state().peerOf(*aboutMessage_) : peer_;
  if (const QString why = chat_->whyNotTo(peer); !why.isEmpty()) return showAppToast(why);
  const QString content = mentions_.toMarkup();
  if (aboutKind_ == About::edit) {
    // Without a line the change stays here to be sent later.
    if (!chat_->editMessage(aboutMessage_->id.value_or(0), content))
      return showAppToast(l10n::texts().room_youAreOffline());
  } else {
    chat_->unsent = {};
    chat_->send({.text = content, .recipientChatId = peer_, .replyTo = aboutMessage_});
  }
  takeUnsent();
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
    list += QVariantMap{{u"chatId"_s, person.chatId},
                        {u"name"_s, person.name},
                        {u"initials"_s, core::initialsOf(person.name)}};
  // The same list again would be drawn anew, under the pointer that presses it.
  if (std::exchange(suggestions_, list) != list) Q_EMIT suggestionsChanged();
}

void ComposerModel::pickSuggestion(const QString& chatId) {
  const auto query = mentionBeingTyped();
  const auto people = suggested();
  const auto person = std::ranges::find(people, chatId, &providers::ChatPerson::chatId);
  if (!query || person == people.end()) return;
  const QString mention = u'@' + person->name + u' ';
  QString text = text_;
  text.replace(query->at, caret_ - query->at, mention);
  const auto caret = query->at + mention.size();
  edited(text, static_cast<int>(caret));
  mentions_.add(query->at, person->name, person->chatId);
  rewrite(text, caret);
}

// Files

void ComposerModel::attach(const QList<QUrl>& files) { upload(readFiles(files)); }

bool ComposerModel::paste() {
  const auto files = readClipboard(QGuiApplication::clipboard()->mimeData());
  upload(files);
  return !files.isEmpty();
}

void ComposerModel::upload(const ReadFiles& files) {
  if (uploading() || aboutKind_ == About::edit) return;
  if (const QString why = chat_->whyNotTo(peer_); !why.isEmpty()) return showAppToast(why);
  const auto texts = l10n::texts();
  QStringList failures;
  for (const auto& [what, names] : {std::pair(texts.chat_foldersNotSent(), files.folders),
                                    std::pair(texts.chat_uploadFailed(), files.unreadable)})
    if (!names.isEmpty()) failures += what + u": "_s + kit::plainLine(names.join(u", "_s));
  // What becomes of the other files may be to tell at once.
  if (!failures.isEmpty()) Toasts::instance().showInTurn(failures.join(u'\n'), 6000);
  kit::spawn(chat_->sendFiles(files.files, peer_), u"[chat] sending files"_s);
}

void ComposerModel::showUploads(const QList<providers::ChatUpload>& uploads) {
  const bool before = uploading();
  QList<Upload> rows;
  for (int i = 0; i < uploads.size(); ++i) rows += {i, uploads[i]};
  uploads_.setRows(rows);
  if (before == uploading()) return;
  // The files may have taken the text along.
  const bool isGone = chat_->unsent.text.isEmpty() && !chat_->unsent.replyTo;
  if (before && isGone && aboutKind_ != About::edit && (!text_.isEmpty() || aboutMessage_)) {
    takeUnsent();
    Q_EMIT sent();
  }
  Q_EMIT changed();
}

}  // namespace ui
