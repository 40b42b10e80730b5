// Brings a file to the service, before the message that it belongs to.
#pragma once

#include "data/repositories/chat_repository.h"

namespace providers {

struct OutgoingFile {
  QString name;
  QString mimeType;
  QString path;      // on this computer
  QByteArray bytes;  // of what is in no file
  QString preview;   // the address of a small picture, for images

  bool isImage() const { return mimeType.startsWith(u"image/"); }
};

struct Uploaded {
  std::optional<data::ChatAttachmentDraft> draft;  // none when it did not work
  bool isTooLarge = false;
  bool isStuck = false;  // nothing gets through: the next file would not either
};

// Never fails.
kit::Task<Uploaded> uploadAttachment(std::shared_ptr<data::ChatRepository> repository,
                                     QString meetingId, OutgoingFile file, data::ChatToken token);

}  // namespace providers
