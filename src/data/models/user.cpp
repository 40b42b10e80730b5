#include "data/models/user.h"

#include "data/models/names.h"
#include "data/record.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

// The two forms differ in the type of their id only.
template <typename User>
constexpr Field<User> userFields[] = {
    required<&User::id>,
    required<&User::email>,
    required<&User::username>,
    field<&User::firstName>,
    field<&User::lastName>,
    field<&User::profilePictureUrl>,
    field<&User::personalMeetingId>,
    field<&User::isActive>,
    field<&User::emailVerified>,
    field<&User::passwordLoginEnabled>,
    field<&User::provisionedVia>,
    field<&User::role>,
    field<&User::createdAt>,
    field<&User::updatedAt>,
};

}  // namespace

UserResponse UserResponse::fromJson(const kit::Json& json) {
  return readRecord(json, userFields<UserResponse>);
}
kit::Json UserResponse::toJson() const { return writeRecord(*this, userFields<UserResponse>); }
QString UserResponse::toText() const { return recordText(*this, userFields<UserResponse>); }

UserModel UserModel::fromUserResponse(const UserResponse& response) {
  return {response, QString::number(response.id)};
}
kit::Json UserModel::toJson() const { return writeRecord(*this, userFields<UserModel>); }
QString UserModel::toText() const { return recordText(*this, userFields<UserModel>); }

QString UserModel::fullName() const {
  const auto joined =
      (firstName.value_or(QString()) + ' ' + lastName.value_or(QString())).trimmed();
  return joined.isEmpty() ? username : joined;
}

QString UserModel::initials() const {
  const auto first = firstLetter(firstName.value_or(QString()));
  if (!first.isEmpty()) return first + firstLetter(lastName.value_or(QString()));
  return username.isEmpty() ? u"?"_s : firstLetter(username);
}

bool UserModel::isAdmin() const {
  return QStringList{u"OWNER"_s, u"SUPER_ADMIN"_s, u"ADMIN"_s}.contains(role.toUpper());
}

bool UserModel::isSuperAdmin() const { return role.toUpper() == "SUPER_ADMIN"; }

QString UserModel::formattedPmi() const {
  QString grouped = personalMeetingId.value_or(QString());
  for (qsizetype at = 4; at < grouped.size(); at += 5) grouped.insert(at, ' ');
  return grouped;
}

}  // namespace data
