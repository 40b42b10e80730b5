// The end of a session on X11, as its manager sees to it.
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <thread>

#include <QProcess>
#include <QTimer>

#include "platform/desktop/end_request.h"
#include "testing/testing.h"

#include <X11/SM/SMlib.h>  // the last one: it defines common words

namespace {

// Ends the session of its first program as soon as that agrees, and hangs up without another word.
class EndingSession {
 public:
  EndingSession() {
    std::array<char, 256> why{};
    const auto takeAnybody = [](char*) -> int { return 1; };
    if (!SmsInitialize("test", "1", &EndingSession::greet, this, takeAnybody, why.size(),
                       why.data()) ||
        !IceListenForConnections(&count_, &doors_, why.size(), why.data()))
      ADD_FAILURE() << why.data();
    const auto isLocal = [](IceListenObj door) {
      const std::unique_ptr<char, decltype(&std::free)> address(IceGetListenConnectionString(door),
                                                                &std::free);
      return std::string_view(address.get()).starts_with("local/");
    };
    door_ = *std::find_if(doors_, doors_ + count_, isLocal);
    IceSetHostBasedAuthProc(door_, takeAnybody);
    thread_ = std::thread([this] { serve(); });
  }
  ~EndingSession() {
    shutdown(IceGetListenConnectionNumber(door_), SHUT_RDWR);  // where nobody came
    thread_.join();
    IceFreeListenObjs(count_, doors_);
  }

  QString address() { return QString::fromLocal8Bit(IceComposeNetworkIdList(1, &door_)); }

 private:
  static int greet(SmsConn /*program*/, void* self, unsigned long* which, SmsCallbacks* calls,
                   char** /*why*/) {
    *which = SmsRegisterClientProcMask | SmsDeletePropertiesProcMask | SmsSetPropertiesProcMask |
             SmsSaveYourselfDoneProcMask;
    calls->register_client = {[](SmsConn program, void*, char*) -> int {
                                SmsRegisterClientReply(program, SmsGenerateClientID(program));
                                SmsSaveYourself(program, SmSaveLocal, 0, SmInteractStyleNone, 0);
                                return 1;
                              },
                              self};
    calls->delete_properties = {[](SmsConn, void*, int, char**) {}, self};
    calls->set_properties = {[](SmsConn, void*, int, SmProp**) {}, self};
    calls->save_yourself_done = {[](SmsConn program, void* session, int) {
                                   auto& saved = static_cast<EndingSession*>(session)->saved_;
                                   if (++saved == 1) {
                                     SmsSaveComplete(program);
                                     SmsSaveYourself(program, SmSaveLocal, 1, SmInteractStyleNone,
                                                     0);
                                   } else {
                                     SmsDie(program);
                                   }
                                 },
                                 self};
    return 1;
  }

  void serve() {
    IceAcceptStatus status;
    const IceConn line = IceAcceptConnection(door_, &status);
    if (!line) return;
    while (saved_ < 2 && IceProcessMessages(line, nullptr, nullptr) == IceProcessMessagesSuccess) {
    }
    close(IceConnectionNumber(line));
  }

  int count_ = 0;
  IceListenObj* doors_ = nullptr;
  IceListenObj door_ = nullptr;
  int saved_ = 0;
  std::thread thread_;
};

// The test below starts this again, in a session.
TEST(SessionEnd, DISABLED_InASession) {
  const platform::EndRequest end;
  QTimer::singleShot(testing_kit::patience, qApp, [] { QCoreApplication::exit(1); });
  ASSERT_EQ(QCoreApplication::exec(), 0);
  bool isSaid = false;
  QTimer::singleShot(100, qApp, [&] { isSaid = true; });
  EXPECT_TRUE(testing_kit::waitUntil([&] { return isSaid; }));
}

TEST(SessionEnd, LeavesTimeForAGoodbye) {
  EndingSession session;
  QProcess program;
  auto environment = QProcessEnvironment::systemEnvironment();
  environment.insert("SESSION_MANAGER", session.address());
  program.setProcessEnvironment(environment);
  program.setProcessChannelMode(QProcess::ForwardedChannels);
  program.start(QCoreApplication::applicationFilePath(),
                {"--gtest_also_run_disabled_tests", "--gtest_filter=*InASession"});
  ASSERT_TRUE(program.waitForFinished());
  EXPECT_EQ(program.exitCode(), 0);
}

}  // namespace
