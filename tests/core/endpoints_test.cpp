#include <QFile>
#include <QProcess>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QUrl>

#include "core/constants/api_calls.h"
#include "testing/testing.h"

using namespace core;
using namespace Qt::StringLiterals;

namespace {

TEST(ApiEndpoints, AnIdentifierStaysOneSegment) {
  EXPECT_EQ(ApiEndpoints::chatPin(u"m1"_s, 42), u"/meetings/m1/chat/42/pin"_s);
  EXPECT_EQ(ApiEndpoints::livekitMuteAll(u"m1"_s), u"/meetings/m1/livekit/participants/mute-all"_s);
  EXPECT_EQ(ApiEndpoints::publicMeeting(u"a/b?c#d é"_s),
            u"/meetings/public/a%2Fb%3Fc%23d%20%C3%A9"_s);
  const QUrl url(u"http://host.test/api"_s + ApiEndpoints::meetingById(u".."_s));
  EXPECT_TRUE(url.path(QUrl::FullyEncoded).startsWith(u"/api/meetings/"_s));
}

// The stand-in answers exactly the calls that the program makes.
TEST(ApiEndpoints, TheStandInServiceKnowsEveryCall) {
  if (QStandardPaths::findExecutable(u"node"_s).isEmpty()) GTEST_SKIP() << "no Node.js here";
  QProcess node;
  node.start(u"node"_s, {u"--input-type=module"_s, u"-e"_s,
                         u"import {paths} from '%1'; console.log(paths.join('\\n'))"_s.arg(
                             QStringLiteral(STANDIN_PATHS))});
  ASSERT_TRUE(node.waitForFinished());
  const auto normal = [](QString call) {
    static const QRegularExpression place(uR"(\{\w+\})"_s);
    return call.replace(place, u"{}"_s).toStdString();
  };
  std::vector<std::string> served;
  for (const auto& line :
       QString::fromUtf8(node.readAllStandardOutput()).split(u'\n', Qt::SkipEmptyParts))
    served.push_back(normal(line));
  std::vector<std::string> called;
  for (const auto& call : apiCalls)
    called.push_back(
        normal(QString::fromLatin1(call.method) + u' ' + QString::fromLatin1(call.path)));
  EXPECT_THAT(served, testing::UnorderedElementsAreArray(called));
}

}  // namespace
