#include "providers/account/auth_state.h"

using namespace Qt::StringLiterals;

namespace providers {

AuthState AuthState::authenticated(data::UserModel user) {
  AuthState state(Kind::authenticated);
  state.user_ = std::move(user);
  return state;
}

AuthState AuthState::failed(QString message) {
  AuthState state(Kind::error);
  state.error_ = std::move(message);
  return state;
}

QString AuthState::toText() const {
  constexpr const char* names[] = {"initial", "loading", "authenticated", "unauthenticated",
                                   "error"};
  const QString payload = user_    ? u"user: "_s + user_->toText()
                          : error_ ? u"message: "_s + *error_
                                   : QString();
  return u"AuthState."_s + QLatin1StringView(names[static_cast<int>(kind_)]) + u'(' + payload +
         u')';
}

}  // namespace providers
