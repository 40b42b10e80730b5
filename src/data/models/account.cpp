/*
 * Converts the account calls' bodies to and from JSON and to text. Each record has one constexpr
 * table of fields, and its toJson, toText and, where there is one, fromJson all hand that table to
 * the shared record functions. A new member therefore needs a row in its table, or none of these
 * will know it. Requests are only written; replies are also read.
 */
#include "data/models/account.h"

#include "data/record.h"

namespace data {
namespace {

// Passwords and tokens carry the secret() mark in these tables; a new field of that sort needs it
// too.
constexpr Field<LoginRequest> loginFields[] = {
    field<&LoginRequest::username>,
    field<&LoginRequest::password>.secret(),
};

// A sign-in is of no use without both tokens and the user, so these are required. The token type
// is not, since the member starts out as "Bearer".
constexpr Field<AuthResponse> authFields[] = {
    required<&AuthResponse::accessToken>.secret(),
    required<&AuthResponse::refreshToken>.secret(),
    field<&AuthResponse::tokenType>,
    field<&AuthResponse::expiresIn>,
    required<&AuthResponse::user>,
};

constexpr Field<RefreshTokenRequest> refreshFields[] = {
    field<&RefreshTokenRequest::refreshToken>.secret(),
};

// Only the access token is required here, unlike in authFields: a renewal may bring no new refresh
// token, and the old one then stays in use.
constexpr Field<RefreshTokenResponse> refreshedFields[] = {
    required<&RefreshTokenResponse::accessToken>.secret(),
    field<&RefreshTokenResponse::refreshToken>.secret(),
    field<&RefreshTokenResponse::expiresIn>,
};

// The fields marked notWritten stay in the table although they are not sent, because toText uses
// the same rows.
constexpr Field<RegisterRequest> registerFields[] = {
    field<&RegisterRequest::email>,
    field<&RegisterRequest::password>.secret(),
    field<&RegisterRequest::confirmPassword>.secret(),
    field<&RegisterRequest::username>.notWritten(),
    field<&RegisterRequest::firstName>,
    field<&RegisterRequest::lastName>,
    field<&RegisterRequest::phoneNumber>.notWritten(),
    field<&RegisterRequest::bio>.notWritten(),
    field<&RegisterRequest::organizationName>,
};

// Only the outcome itself must be there; the user, the message and the rest may be missing from a
// valid reply.
constexpr Field<RegisterResponse> registeredFields[] = {
    required<&RegisterResponse::success>,   field<&RegisterResponse::message>,
    field<&RegisterResponse::user>,         field<&RegisterResponse::verificationEmailSent>,
    field<&RegisterResponse::registeredAt>,
};

constexpr Field<ForgotPasswordRequest> forgotFields[] = {
    field<&ForgotPasswordRequest::email>,
};

constexpr Field<ResetPasswordRequest> resetFields[] = {
    field<&ResetPasswordRequest::token>.secret(),
    field<&ResetPasswordRequest::newPassword>.secret(),
};

// The current password is optional, as an account that gets its first one has none to give.
constexpr Field<ChangePasswordRequest> changeFields[] = {
    field<&ChangePasswordRequest::currentPassword>.secret(),
    field<&ChangePasswordRequest::newPassword>.secret(),
    field<&ChangePasswordRequest::username>,
};

}  // namespace

kit::Json LoginRequest::toJson() const { return writeRecord(*this, loginFields); }
QString LoginRequest::toText() const { return recordText(*this, loginFields); }

AuthResponse AuthResponse::fromJson(const kit::Json& json) { return readRecord(json, authFields); }
kit::Json AuthResponse::toJson() const { return writeRecord(*this, authFields); }
QString AuthResponse::toText() const { return recordText(*this, authFields); }

kit::Json RefreshTokenRequest::toJson() const { return writeRecord(*this, refreshFields); }
QString RefreshTokenRequest::toText() const { return recordText(*this, refreshFields); }

RefreshTokenResponse RefreshTokenResponse::fromJson(const kit::Json& json) {
  return readRecord(json, refreshedFields);
}
kit::Json RefreshTokenResponse::toJson() const { return writeRecord(*this, refreshedFields); }
QString RefreshTokenResponse::toText() const { return recordText(*this, refreshedFields); }

kit::Json RegisterRequest::toJson() const { return writeRecord(*this, registerFields); }
QString RegisterRequest::toText() const { return recordText(*this, registerFields); }

RegisterResponse RegisterResponse::fromJson(const kit::Json& json) {
  return readRecord(json, registeredFields);
}
kit::Json RegisterResponse::toJson() const { return writeRecord(*this, registeredFields); }
QString RegisterResponse::toText() const { return recordText(*this, registeredFields); }

kit::Json ForgotPasswordRequest::toJson() const { return writeRecord(*this, forgotFields); }
QString ForgotPasswordRequest::toText() const { return recordText(*this, forgotFields); }

kit::Json ResetPasswordRequest::toJson() const { return writeRecord(*this, resetFields); }
QString ResetPasswordRequest::toText() const { return recordText(*this, resetFields); }

kit::Json ChangePasswordRequest::toJson() const { return writeRecord(*this, changeFields); }
QString ChangePasswordRequest::toText() const { return recordText(*this, changeFields); }

}  // namespace data
