#include "data/models/contact.h"

#include "data/record.h"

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

ContactModel ContactModel::fromJson(const kit::Json& json) {
  return readRecord(json, contactFields);
}
kit::Json ContactModel::toJson() const { return writeRecord(*this, contactFields); }

}  // namespace data
