#include "emoji_font.h"

#include "message_text.h"

namespace ui {

void EmojiFont::highlightBlock(const QString& text) {
  QTextCharFormat format;
  format.setFontFamilies({emojiFont});
  for (const auto& [start, length] : emojiRuns(text))
    setFormat(static_cast<int>(start), static_cast<int>(length), format);
}

}  // namespace ui
