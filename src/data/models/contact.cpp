#include "data/models/contact.h"

#include "data/record.h"

namespace data {
namespace {

using C = ContactModel;
constexpr Field<C> contactFields[] = {
    required<&C::id>,
    field<&C::contactName>,
    field<&C::contactEmail>,
    field<&C::contactUserId>,
    field<&C::registered>,
    field<&C::profilePictureUrl>,
    serverTime<&C::createdAt>.notWritten(),
};

}  // namespace

ContactModel ContactModel::fromJson(const kit::Json& json) {
  return readRecord(json, contactFields);
}
kit::Json ContactModel::toJson() const { return writeRecord(*this, contactFields); }

}  // namespace data
