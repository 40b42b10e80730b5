#include "providers/account/user_settings.h"

#include "core/errors/unanswered.h"
#include "core/network/api_client.h"
#include "data/failure.h"
#include "providers/account/auth_notifier.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

const QString settingsPath = u"/users/me/settings"_s;

// They may come wrapped.
const kit::Json& settingsIn(const kit::Json& reply) {
  for (const auto* wrapper : {"settings", "data"})
    if (const auto* inner = kit::member(reply, wrapper); inner && inner->is_object()) return *inner;
  return reply;
}

}  // namespace

UserSettingsNotifier::Value UserSettingsNotifier::build() {
  const QString account = ref().watch(accountIdProvider);
  if (std::exchange(account_, account) != account) {
    sessions_.next();
    underWay_.clear();
    held_.reset();
  }
  if (account.isEmpty())
    return Value::ofError(std::make_exception_ptr(data::Failure(u"Nobody is signed in"_s)));
  kit::spawn(load(), u"[settings] loading"_s);
  return held_ ? state().reloading() : Value();
}

kit::Task<> UserSettingsNotifier::load() {
  const auto kept = self();
  const auto session = sessions_.current();
  // The first value must be published before it can be replaced.
  co_await kit::nextTurn();
  std::exception_ptr error;
  try {
    co_await calls_.run([this] { return fetch(); });
  } catch (...) {
    error = std::current_exception();
  }
  if (!alive() || !session.current()) co_return;
  if (error)
    setState(Value::ofError(error, state()));
  else
    show();
}

kit::Task<> UserSettingsNotifier::change(Change change) {
  const auto kept = self();
  // It may have to wait for an answer first. The program does not end before.
  const auto asked = ref().read(core::apiClientProvider)->changing();
  const auto session = sessions_.current();
  const int number = ++changes_;
  underWay_[number] = change;
  show();
  std::exception_ptr error;
  try {
    co_await calls_.run([&] { return send(change, session); });
  } catch (...) {
    error = std::current_exception();
  }
  if (alive() && session.current()) {
    underWay_.erase(number);
    show();
  }
  if (error) std::rethrow_exception(error);
}

// Both run one after the other, so no answer is older than what is known.
kit::Task<> UserSettingsNotifier::fetch() {
  const auto session = sessions_.current();
  const auto reply = co_await ref().read(core::apiClientProvider)->get(settingsPath);
  if (session.current()) held_ = data::UserSettings::fromJson(settingsIn(reply.data));
}

kit::Task<> UserSettingsNotifier::send(Change change, kit::Generation::Token session) {
  if (session.current() && !held_) co_await fetch();
  if (!session.current()) throw core::ApiException(core::textOf(core::Trouble::cancelled));
  auto next = *held_;
  change(next);
  const kit::Json changes = held_->changesTo(next);
  if (changes.empty()) co_return;
  std::exception_ptr failure;
  try {
    const auto reply = co_await ref().read(core::apiClientProvider)->put(settingsPath, changes);
    if (session.current()) held_ = next.updatedBy(settingsIn(reply.data));
    co_return;
  } catch (...) {
    failure = std::current_exception();
  }
  // Without an answer the service may have taken it nevertheless: what it has now is shown.
  if (session.current() && !core::isRefusal(failure)) co_await fetch();
  if (session.current()) {
    next = *held_;
    change(next);
    if (held_->changesTo(next).empty()) co_return;
  }
  std::rethrow_exception(failure);
}

void UserSettingsNotifier::show() {
  if (!held_) return;
  auto settings = *held_;
  for (const auto& [number, change] : underWay_) change(settings);
  setState(Value::ofData(std::move(settings)));
}

const kit::NotifierProvider<UserSettingsNotifier> userSettingsProvider{"userSettings"};

}  // namespace providers
