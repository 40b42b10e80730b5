#include "providers/chat/mentions.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace providers {

const QRegularExpression& mentionMarkup() {
  static const QRegularExpression pattern(uR"(@\[([^\]]*)\]\(((?:u:|g:)[^)]+)\))"_s);
  return pattern;
}

QString mentionsToDisplay(const QString& text) {
  QString shown = text;
  return shown.replace(mentionMarkup(), u"@\\1"_s);
}

QString mentionName(const QString& name) {
  QString fitting = name;
  return fitting.replace(u'[', u'(').replace(u']', u')');
}

QStringList mentionedChatIds(const QString& text) {
  QStringList ids;
  for (const auto& match : mentionMarkup().globalMatch(text)) ids += match.captured(2);
  ids.removeDuplicates();
  return ids;
}

void MentionTargets::follow(const QString& text, qsizetype caret) {
  const auto shorter = std::min(text_.size(), text.size());
  const QString behind = text.sliced(std::clamp<qsizetype>(caret, 0, text.size()));
  qsizetype back = behind.size() <= shorter && text_.endsWith(behind) ? behind.size() : 0;
  qsizetype front = 0;
  while (front < shorter - back && text_[front] == text[front]) ++front;
  while (back < shorter - front && text_[text_.size() - 1 - back] == text[text.size() - 1 - back])
    ++back;

  const auto changedUntil = text_.size() - back;
  mentions_.removeIf([&](const Mention& mention) {
    return mention.at < changedUntil && mention.at + 1 + mention.target.name.size() > front;
  });
  for (auto& mention : mentions_)
    if (mention.at >= changedUntil) mention.at += text.size() - text_.size();
  text_ = text;
}

void MentionTargets::add(qsizetype at, const QString& name, const QString& chatId) {
  mentions_.append({at, {name, chatId}});
  picked_.prepend({name, chatId});
}

const MentionTargets::Target* MentionTargets::meantAt(qsizetype at) const {
  for (const auto& mention : mentions_)
    if (mention.at == at) return &mention.target;
  const Target* longest = nullptr;
  for (const auto& target : picked_)
    if (QStringView(text_).sliced(at + 1).startsWith(target.name) &&
        (!longest || target.name.size() > longest->name.size()))
      longest = &target;
  return longest;
}

QString MentionTargets::toMarkup() const {
  QString content;
  qsizetype done = 0;
  for (auto at = text_.indexOf(u'@'); at >= 0; at = text_.indexOf(u'@', std::max(at + 1, done))) {
    const auto* target = meantAt(at);
    if (!target) continue;
    content += QStringView(text_).sliced(done, at - done);
    content += u"@["_s + target->name + u"]("_s + target->chatId + u')';
    done = at + 1 + target->name.size();
  }
  return content.append(QStringView(text_).sliced(done));
}

QString MentionTargets::fromMarkup(const QString& content) {
  clear();
  qsizetype done = 0;
  for (const auto& match : mentionMarkup().globalMatch(content)) {
    text_ += QStringView(content).sliced(done, match.capturedStart() - done);
    if (match.capturedLength(1) > 0) add(text_.size(), match.captured(1), match.captured(2));
    text_ += u'@' + match.captured(1);
    done = match.capturedEnd();
  }
  text_ += QStringView(content).sliced(done);
  return text_;
}

}  // namespace providers
