#include "chat_export.h"

#include "data/repositories/meeting_repository.h"
#include "l10n/localization.h"
#include "platform/file_hand_over.h"
#include "providers/chat/transcript_names.h"
#include "ui/widgets/toasts.h"

namespace ui {

kit::Task<> exportStoredChat(const kit::Container& container, StoredChat chat) {
  const auto meetings = container.read(data::meetingRepositoryProvider);
  QString path;
  try {
    QString text;
    if (chat.sessionId)
      text = co_await meetings->exportSessionChat(chat.meetingUuid, *chat.sessionId);
    else
      text = co_await meetings->exportMeetingChat(chat.meetingUuid);
    path = platform::exportTextFile(
        text, chat.sessionId
                  ? providers::chatTranscriptFilename(*chat.sessionId, chat.title)
                  : providers::meetingChatTranscriptFilename(chat.meetingUuid, chat.title));
  } catch (const std::exception&) {
    // Whatever went wrong, the user can only try again.
  }
  if (path.isEmpty())
    showAppToast(l10n::texts().common_exportFailed());
  else
    showSavedToast(path);
}

}  // namespace ui
