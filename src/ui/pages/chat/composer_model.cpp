#include "composer_model.h"

#include <algorithm>

#include <QClipboard>
#include <QGuiApplication>
#include <QInputMethod>

#include "core/utils/avatar_utils.h"
#include "kit/text.h"
#include "l10n/localization.h"
#include "message_text.h"
#include "providers/chat/composer_keys.h"
#include "ui/model/page_model.h"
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

void ComposerModel::start(kit::Container& values, const QString& meetingId,
                          const std::optional<QString>& peer) {
  values_ = &values;
  meetingId_ = meetingId;
  chat_ = values.holder(providers::chatNotifierProvider(meetingId));
  peer_ = peer;
  drafts_ = values.subscribe(
      providers::chatDrafts(values, meetingId), [this](const auto*, const auto&) { showDraft(); },
      kit::Fire::atOnceToo);
}

void ComposerModel::open(const QString& meetingId, const QString& conversation) {
  start(containerOf(*qmlEngine(this)), meetingId,
        conversation.isEmpty() ? std::nullopt : std::optional(conversation));
  Q_EMIT changed();
}

void ComposerModel::setConversation(const std::optional<QString>& peer) {
  if (peer == peer_) return;
  // Letters that are still being put together belong to the conversation that is left.
  QGuiApplication::inputMethod()->commit();
  peer_ = peer;
  showDraft();
  // With another text the field forgets what Undo would bring back from there.
  const QString text = text_;
  for (const auto& shown : {text + u' ', text}) rewrite(shown, shown.size());
  followChat();
  Q_EMIT changed();
}

// The draft

void ComposerModel::showDraft() {
  auto draft = providers::chatDraft(*values_, meetingId_, peer_);
  if (draft == draft_) return;
  const QString before = draft_.written();
  draft_ = draft;
  if (const QString& now = draft_.written(); now != before) {
    const QString text = mentions_.fromMarkup(now);
    rewrite(text, text.size());
  }
  Q_EMIT changed();
}

void ComposerModel::keepDraft(const providers::ChatDraft& draft) {
  providers::keepChatDraft(*values_, meetingId_, peer_, draft);
}

void ComposerModel::followChat() {
  const auto& chat = chat_->state();
  const auto now = [&](const Message& known) {
    const auto found = known && known->id ? chat.find(*known->id) : nullptr;
    return found ? found : known;
  };
  auto draft = draft_;
  draft.replyTo = now(draft.replyTo);
  if (const auto corrected = now(draft.corrected); corrected && corrected->deleted)
    draft.endCorrection();
  keepDraft(draft);
  showUploads();
}

// The message above the text

QString ComposerModel::placeholder() const {
  const auto texts = l10n::texts();
  return peer_ ? texts.chat_messagePeerHint(peerName()) : texts.chat_messageEveryone();
}

QString ComposerModel::about() const {
  return draft_.corrected ? u"edit"_s : draft_.replyTo ? u"reply"_s : QString();
}

QString ComposerModel::aboutTitle() const {
  if (draft_.corrected) return l10n::texts().chat_editing();
  return draft_.replyTo ? l10n::texts().chat_replyingTo(draft_.replyTo->senderName) : QString();
}

QString ComposerModel::aboutLine() const {
  return aboutMessage() ? lineOf(*aboutMessage()) : QString();
}

void ComposerModel::reply(const Message& message) {
  auto draft = draft_;
  draft.endCorrection();
  draft.replyTo = message;
  keepDraft(draft);
  Q_EMIT focusWanted();
}

void ComposerModel::edit(const Message& message) {
  auto draft = draft_;
  if (!draft.corrected || draft.corrected->id != message->id) {
    draft.endCorrection();
    auto begun = *message;
    begun.content = chat_->correctedText(message);
    draft.correction = begun.content;
    draft.corrected = std::make_shared<const data::ChatMessageModel>(std::move(begun));
  }
  keepDraft(draft);
  Q_EMIT focusWanted();
}

void ComposerModel::endAbout() {
  auto draft = draft_;
  if (draft.corrected) {
    draft.corrected.reset();
    draft.correction.clear();
  } else {
    draft.replyTo.reset();
  }
  keepDraft(draft);
  Q_EMIT focusWanted();
}

// The text

void ComposerModel::edited(const QString& text, int caret, const QString& composed) {
  if (!values_) return;
  mentions_.follow(text, caret);
  text_ = text;
  caret_ = caret;
  composed_ = composed;
  draft_.written() = mentions_.toMarkup();
  keepDraft(draft_);
  suggest();
}

void ComposerModel::rewrite(const QString& text, qsizetype caret) {
  edited(text, static_cast<int>(caret));
  Q_EMIT rewritten(text, static_cast<int>(caret));
}

bool ComposerModel::press(int key, int modifiers, int start, int end) {
  using providers::ComposerKeyAction;
  constexpr int counted =
      Qt::ShiftModifier | Qt::AltModifier | Qt::ControlModifier | Qt::MetaModifier;
  if (!(modifiers & counted) && !suggestions_.isEmpty() && pressInSuggestions(key)) return true;
  if (key == Qt::Key_Escape && aboutMessage()) {
    endAbout();
    return true;
  }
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
  Q_EMIT focusWanted();
}

void ComposerModel::send() {
  if (text_.trimmed().isEmpty()) return;
  if (const QString why = chat_->whyNotTo(peer_); !why.isEmpty()) return showAppToast(why);
  auto draft = draft_;
  if (draft.corrected) {
    chat_->editMessage(draft.corrected->id.value_or(0), draft.correction);
    draft.corrected.reset();
    draft.correction.clear();
  } else {
    chat_->send({.text = draft.text, .recipientChatId = peer_, .replyTo = draft.replyTo});
    draft = {};
  }
  keepDraft(draft);
  Q_EMIT focusWanted();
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
  if (!query || query->at == closedAt_ || !people) return {};
  const auto fitting = providers::peopleNamed(people(), query->name + composed_);
  return fitting.first(std::min(mostSuggestions, fitting.size()));
}

void ComposerModel::suggest() {
  if (!mentionBeingTyped()) closedAt_ = -1;
  QVariantList list;
  for (const auto& person : suggested())
    list += QVariantMap{{u"chatId"_s, person.chatId},
                        {u"name"_s, person.name},
                        {u"initials"_s, core::initialsOf(person.name)}};
  // The same list again would be drawn anew, under the pointer that presses it.
  if (std::exchange(suggestions_, list) == list) return;
  Q_EMIT suggestionsChanged();
  chooseSuggestion(0);
}

void ComposerModel::chooseSuggestion(int index) {
  suggestion_ = index;
  Q_EMIT suggestionChanged();
}

bool ComposerModel::pressInSuggestions(int key) {
  const auto count = static_cast<int>(suggestions_.size());
  switch (key) {
    case Qt::Key_Down:
      chooseSuggestion((suggestion_ + 1) % count);
      return true;
    case Qt::Key_Up:
      chooseSuggestion((suggestion_ + count - 1) % count);
      return true;
    case Qt::Key_Return:
    case Qt::Key_Enter:
    case Qt::Key_Tab:
      pickSuggestion(suggestions_[suggestion_].toMap()[u"chatId"_s].toString());
      return true;
    case Qt::Key_Escape:
      closedAt_ = mentionBeingTyped()->at;
      suggest();
      return true;
    default:
      return false;
  }
}

void ComposerModel::pickSuggestion(const QString& chatId) {
  const auto query = mentionBeingTyped();
  const auto people = suggested();
  const auto person = std::ranges::find(people, chatId, &providers::ChatPerson::chatId);
  if (!query || person == people.end()) return;
  const QString name = providers::mentionName(person->name);
  const QString mention = u'@' + name + u' ';
  QString text = text_;
  text.replace(query->at, caret_ - query->at, mention);
  const auto caret = query->at + mention.size();
  edited(text, static_cast<int>(caret));
  mentions_.add(query->at, name, person->chatId);
  rewrite(text, caret);
  Q_EMIT focusWanted();
}

// Files

void ComposerModel::attach(const QList<QUrl>& files) {
  Q_EMIT focusWanted();  // the button that has the keyboard is of no use meanwhile
  upload(*values_, meetingId_, readFiles(files), peer_);
}

bool ComposerModel::paste() {
  return offer(readClipboard(QGuiApplication::clipboard()->mimeData()));
}

bool ComposerModel::pastesFiles() const {
  const auto* const content = QGuiApplication::clipboard()->mimeData();
  return content && hasFiles(*content);
}

void ComposerModel::drop(const QList<QUrl>& files) {
  Q_EMIT focusWanted();  // for the time after the question
  offer(readFiles(files));
}

bool ComposerModel::offer(const ReadFiles& files) {
  if (files.isEmpty()) return false;
  QGuiApplication::inputMethod()->commit();  // the question takes the keyboard
  // By the time of the answer a window that grows may have put the panel elsewhere.
  const auto send = [values = values_, meetingId = meetingId_, files, peer = peer_] {
    upload(*values, meetingId, files, peer);
  };
  if (files.files.isEmpty()) {
    send();  // only says what cannot go
  } else {
    const QString to = peer_ ? peerName() : l10n::texts().settings_waitingRoomEveryone();
    askToSend(files.files, to, {{u"meetingId"_s, meetingId_}, {u"conversation"_s, conversation()}})
        .then([send](const QVariant& yes) {
          if (yes.toBool()) send();
        });
  }
  return true;
}

// What stands in the field goes along; what is written from now on is another message.
void ComposerModel::upload(kit::Container& values, const QString& meetingId, const ReadFiles& files,
                           const std::optional<QString>& peer) {
  const auto chat = values.holder(providers::chatNotifierProvider(meetingId));
  if (const QString why = chat->whyNotTo(peer); !why.isEmpty()) return showAppToast(why);
  const auto texts = l10n::texts();
  QStringList failures;
  for (const auto& [what, names] : {std::pair(texts.chat_foldersNotSent(), files.folders),
                                    std::pair(texts.chat_uploadFailed(), files.unreadable)})
    if (!names.isEmpty()) failures += what + u": "_s + kit::plainLine(names.join(u", "_s));
  // What becomes of the other files may be to tell at once.
  if (!failures.isEmpty()) Toasts::instance().showInTurn(failures.join(u'\n'), 6000);
  if (files.files.isEmpty()) return;
  providers::OutgoingMessage message{.recipientChatId = peer};
  const auto draft = providers::chatDraft(values, meetingId, peer);
  if (!draft.corrected) {
    message.text = draft.text;
    message.replyTo = draft.replyTo;
    providers::keepChatDraft(values, meetingId, peer, {});
  }
  kit::spawn(chat->sendFiles(files.files, message), u"[chat] sending files"_s);
}

void ComposerModel::showUploads() {
  constexpr qint64 mostFiles = 1'000'000;  // in one message
  QList<Upload> rows;
  QStringList captions;
  for (const auto& upload : chat_->state().uploads) {
    if (upload.recipientChatId != peer_) continue;
    if (!upload.text.isEmpty()) captions += providers::mentionsToDisplay(upload.text).simplified();
    for (qint64 i = 0; i < upload.files.size(); ++i)
      rows += {upload.number * mostFiles + i, upload.files[i]};
  }
  const bool before = uploading();
  uploads_.setRows(rows);
  const QString caption = captions.join(u'\n');
  if (std::exchange(caption_, caption) != caption || before != uploading()) Q_EMIT changed();
}

}  // namespace ui
