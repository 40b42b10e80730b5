#include "data/models/contact.h"

#include "data/models/names.h"
#include "data/record.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

using Contact = ContactModel;
constexpr Field<Contact> contactFields[] = {
    required<&Contact::id>,
    field<&Contact::contactName>,
    field<&Contact::contactEmail>,
    field<&Contact::contactUserId>,
    field<&Contact::registered>,
    field<&Contact::profilePictureUrl>,
    serverTime<&Contact::createdAt>.notWritten(),
};

}  // namespace

QString ContactModel::label() const {
  return contactName.trimmed().isEmpty() ? contactEmail : contactName;
}

QString ContactModel::initials() const {
  const auto words = label().simplified().split(u' ', Qt::SkipEmptyParts);
  if (words.isEmpty()) return u"?"_s;
  return firstLetter(words.first()) + (words.size() > 1 ? firstLetter(words.last()) : QString());
}

ContactModel ContactModel::fromJson(const kit::Json& json) {
  return readRecord(json, contactFields);
}
kit::Json ContactModel::toJson() const { return writeRecord(*this, contactFields); }

}  // namespace data
