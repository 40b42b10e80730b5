#include "chat_export.h"

#include "data/repositories/meeting_repository.h"
#include "l10n/localization.h"
#include "platform/file_hand_over.h"
#include "providers/chat/transcript_names.h"
#include "ui/widgets/toasts.h"

namespace ui {

kit::Task<> exportStoredChat(const kit::Container& container, StoredChat chat) {
  const auto meetings = container.read(data::meetingRepositoryProvider);
  bool done = false;
  try {
    QString text;
    if (chat.sessionId)
      text = co_await meetings->exportSessionChat(chat.meetingUuid, *chat.sessionId);
    else
      text = co_await meetings->exportMeetingChat(chat.meetingUuid);
    platform::exportTextFile(
        text, chat.sessionId
                  ? providers::chatTranscriptFilename(*chat.sessionId, chat.title)
                  : providers::meetingChatTranscriptFilename(chat.meetingUuid, chat.title));
    done = true;
  } catch (const std::exception&) {
    // Whatever went wrong, the user can only try again.
  }
  if (!done) showAppToast(l10n::texts().common_exportFailed());
}

}  // namespace ui
