#include "providers/chat/attachment_upload.h"

#include "core/errors/api_exception.h"
#include "core/errors/trouble.h"

using namespace Qt::StringLiterals;

namespace providers {

kit::Task<Uploaded> uploadAttachment(std::shared_ptr<data::ChatRepository> repository,
                                     QString meetingId, OutgoingFile file, data::ChatToken token) {
  try {
    const QString type = file.mimeType.isEmpty() ? u"application/octet-stream"_s : file.mimeType;
    const core::FormData::File form{{}, file.name, type, file.bytes, file.path};
    const auto reply = co_await repository->uploadAttachment(meetingId, form, token);
    const auto key = kit::textMember(reply, "objectKey");
    if (!key || key->isEmpty()) co_return {};
    data::ChatAttachmentDraft draft{
        .objectKey = *key,
        .fileName = kit::textMember(reply, "fileName").value_or(file.name),
        .mimeType = kit::textMember(reply, "mimeType").value_or(file.mimeType),
        .sizeBytes = kit::integerMember(reply, "sizeBytes"),
        .width = kit::integerMember(reply, "width"),
        .height = kit::integerMember(reply, "height"),
        .thumbnailKey = kit::textMember(reply, "thumbnailKey"),
        .url = kit::textMember(reply, "url"),
        .downloadUrl = kit::textMember(reply, "downloadUrl")};
    co_return {.draft = std::move(draft)};
  } catch (const core::ApiException& refusal) {
    kit::logWarning(u"Attachment upload failed: "_s + refusal.message());
    co_return {.isTooLarge = refusal.statusCode == 413,
               .isStuck = refusal.message() == core::textOf(core::Trouble::timeout)};
  } catch (...) {
    kit::logWarning(u"Attachment upload failed: "_s + kit::currentErrorText());
  }
  co_return {};
}

}  // namespace providers
