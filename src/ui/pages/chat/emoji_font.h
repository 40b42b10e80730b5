// Shows the emoji of a text field in their own font.
#pragma once

#include <QQuickTextDocument>
#include <QSyntaxHighlighter>

namespace ui {

class EmojiFont : public QSyntaxHighlighter {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QQuickTextDocument* document READ textField WRITE setTextField FINAL REQUIRED)

 public:
  explicit EmojiFont(QObject* parent = nullptr) : QSyntaxHighlighter(parent) {}

  QQuickTextDocument* textField() const { return textField_; }
  void setTextField(QQuickTextDocument* field) {
    textField_ = field;
    setDocument(field ? field->textDocument() : nullptr);
  }

 protected:
  void highlightBlock(const QString& text) override;

 private:
  QQuickTextDocument* textField_ = nullptr;
};

}  // namespace ui
