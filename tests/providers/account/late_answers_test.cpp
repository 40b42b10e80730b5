#include "providers/account/account_service.h"
#include "providers/joining/guest.h"

using namespace account_test;
using namespace testing_kit;
using providers::AuthNotifier;

namespace {

struct Operation {
  const char* name;
  bool signedIn;  // made by a signed-in user
  void (*start)(AuthNotifier& account);
};

const Operation operations[] = {
    {"Login", false, [](auto& account) { account.login(u"ana"_s, u"secret"_s).detach(); }},
    {"Ticket", false, [](auto& account) { account.loginWithSsoTicket(u"t"_s).detach(); }},
    {"RefreshProfile", true, [](auto& account) { account.refreshUserProfile().detach(); }},
    {"UpdateProfile", true, [](auto& account) { account.updateUserProfile({}, {}).detach(); }},
    {"Avatar", true,
     [](auto& account) { account.uploadAvatar("x", u"image/png"_s, u"a.png"_s).detach(); }},
    {"ChangePassword", true,
     [](auto& account) { account.changePassword(u"old"_s, u"new"_s).detach(); }},
    {"DeleteAccount", true, [](auto& account) { account.deleteAccount().detach(); }},
};

class LateAnswer : public Account, public testing::WithParamInterface<Operation> {
 protected:
  void SetUp() override {
    start();
    if (GetParam().signedIn) signIn(u"ana"_s);
    service->gate.emplace();
    GetParam().start(*account());
    ASSERT_TRUE(
        waitUntil([this] { return service->calls.size() > (GetParam().signedIn ? 1 : 0); }));
    late = *std::exchange(service->gate, std::nullopt);
  }
  void letItArrive() {
    late.complete();
    deliverEvents();
  }
  QString storedName() {
    const auto user = await(storage->getUserData());
    return user ? *kit::textMember(*user, "username") : QString();
  }

  kit::Completer<> late;
};

TEST_P(LateAnswer, DoesNotUndoASignOut) {
  await(account()->logout());
  letItArrive();
  EXPECT_TRUE(state().isUnauthenticated()) << state().toText().toStdString();
  EXPECT_FALSE(await(storage->hasTokens()));
  EXPECT_EQ(storedName(), QString());
}

TEST_P(LateAnswer, DoesNotReplaceTheNextUser) {
  signIn(u"ben"_s);
  letItArrive();
  EXPECT_EQ(userName(), u"ben"_s);
  EXPECT_EQ(await(storage->getAccessToken()), tokenOf(u"ben"_s));
  EXPECT_EQ(storedName(), u"ben"_s);
}

// Its user has gone to a meeting without it.
class LateAnswerToAGuest : public LateAnswer {};

TEST_P(LateAnswerToAGuest, DoesNotSignHimIn) {
  providers::enterAsGuest(container, u"m1"_s, u"Ada"_s);
  letItArrive();
  EXPECT_TRUE(state().isUnauthenticated()) << state().toText().toStdString();
  EXPECT_FALSE(await(storage->hasTokens()));
}

// Its user is just being told.
class LateAnswerToAUser : public LateAnswer {};

TEST_P(LateAnswerToAUser, BringsNoEndedSessionBack) {
  storage->clearTokens().detach();
  container.set(core::sessionRevokedProvider, true);
  letItArrive();
  EXPECT_FALSE(await(storage->hasTokens()));
}

std::vector<Operation> operationsOf(bool signedIn) {
  std::vector<Operation> some;
  std::copy_if(std::begin(operations), std::end(operations), std::back_inserter(some),
               [=](const auto& operation) { return operation.signedIn == signedIn; });
  return some;
}

const auto nameOf = [](const auto& info) { return info.param.name; };
INSTANTIATE_TEST_SUITE_P(Of, LateAnswer, testing::ValuesIn(operations), nameOf);
INSTANTIATE_TEST_SUITE_P(Of, LateAnswerToAUser, testing::ValuesIn(operationsOf(true)), nameOf);
INSTANTIATE_TEST_SUITE_P(Of, LateAnswerToAGuest, testing::ValuesIn(operationsOf(false)), nameOf);

}  // namespace
