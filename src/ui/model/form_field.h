// One field of a form: its text, and what the last check found wrong with it. The text lives here
// and not in the control, so it survives every rearrangement of the page.
//
//   FormField email_{[](const QString& text) -> Message {
//     return text.isEmpty() ? &AppLocalizations::authEmailRequired : nullptr;
//   }};
//   if (!checkAll({&email_, &password_})) return;
#pragma once

#include <functional>

#include <QtQml/qqmlregistration.h>
#include <QObject>

#include "l10n/localization.h"

namespace ui {

// A text of the catalogue that is looked up when it is shown, so it follows the language.
using Message = QString (l10n::AppLocalizations::*)() const;

inline QString shown(Message message) { return message ? (l10n::texts().*message)() : QString(); }

class FormField : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("a model has its fields")
  Q_PROPERTY(QString text READ text WRITE type NOTIFY textChanged FINAL)
  Q_PROPERTY(QString error READ error NOTIFY errorChanged FINAL)

 public:
  // What is wrong with a text; null when nothing is.
  using Rule = std::function<Message(const QString& text)>;
  // What is kept of a text that is typed or pasted.
  using Filter = std::function<QString(const QString& text)>;

  explicit FormField(Rule rule, Filter filter = nullptr);

  const QString& text() const { return text_; }
  QString trimmed() const { return text_.trimmed(); }
  // What the user writes. It takes back what the last check said.
  void type(const QString& text);
  // What the form begins with.
  Q_INVOKABLE void setText(const QString& text);
  bool edited() const { return text_ != given_; }
  // Also when it is as before again after it was sent: nobody knows what the service made of that.
  bool touched() const { return edited() || sent_; }
  // What is being sent takes nothing from the user.
  void hold(bool held) {
    held_ = held;
    sent_ = touched();
  }

  QString error() const { return error_ ? shown(error_) : refusal_ ? refusal_() : QString(); }
  bool check();
  // What the service has against this text, in its own words.
  void refuse(const QString& refusal);
  // In words that are looked up when they are shown, for those that hold a number.
  void refuse(std::function<QString()> refusal);
  // What it was said against has changed; an edit of the text does it by itself.
  void forgetError() { setError(nullptr); }

 Q_SIGNALS:
  void textChanged();
  void errorChanged();
  // The keyboard belongs here now.
  void focusWanted();

 private:
  void take(const QString& text);
  void setError(Message error);

  Rule rule_;
  Filter filter_;
  QString text_;
  QString given_;
  bool held_ = false;
  bool sent_ = false;
  Message error_ = nullptr;
  std::function<QString()> refusal_;
};

// A rule for what must not be left blank.
FormField::Rule required(Message otherwise);

// Checks every field and leads the keyboard to the first one with an error.
bool checkAll(const QList<FormField*>& fields);

}  // namespace ui
