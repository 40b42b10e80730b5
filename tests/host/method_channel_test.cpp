#include "host/method_channel.h"

#include "kit/tasks.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using testing_kit::await;

namespace {

const QString channel = u"palvora/test"_s;

struct MethodChannelTest : testing::Test {
  host::MethodChannels channels;
};

TEST_F(MethodChannelTest, EachSideAnswersTheOther) {
  const auto echo = [](const QString& side) -> host::Messenger::Handler {
    return [side](QString method, QVariant arguments) -> kit::Task<QVariant> {
      co_return QVariantList{side, method, arguments};
    };
  };
  channels.host.answer(channel, echo(u"host"_s));
  channels.application.answer(channel, echo(u"application"_s));
  EXPECT_EQ(await(channels.application.invoke(channel, u"add"_s, 7)),
            QVariant(QVariantList{u"host"_s, u"add"_s, 7}));
  EXPECT_EQ(await(channels.host.invoke(channel, u"stop"_s)),
            QVariant(QVariantList{u"application"_s, u"stop"_s, QVariant()}));
}

TEST_F(MethodChannelTest, AnAnswerMayComeAfterItsHandlerHasGone) {
  const kit::Completer<QVariant> later;
  channels.host.answer(
      channel, [later](QString, QVariant) -> kit::Task<QVariant> { co_return co_await later; });
  auto answer = channels.application.invoke(channel, u"wait"_s);
  channels.host.answer(channel, nullptr);
  EXPECT_FALSE(answer.done());
  later.complete(QVariant(5));
  EXPECT_EQ(await(std::move(answer)), QVariant(5));
}

TEST_F(MethodChannelTest, RefusalsKeepTheirCodeAndMessage) {
  channels.host.answer(channel, [](QString, QVariant) -> kit::Task<QVariant> {
    throw host::ChannelError(u"io"_s, u"the disk is full"_s);
    co_return QVariant();
  });
  try {
    await(channels.application.invoke(channel, u"save"_s));
    FAIL() << "no error arrived";
  } catch (const host::ChannelError& error) {
    EXPECT_EQ(error.code, u"io"_s);
    EXPECT_EQ(error.message, u"the disk is full"_s);
  }
}

TEST_F(MethodChannelTest, NobodyAnswers) {
  EXPECT_THROW(await(channels.application.invoke(channel, u"save"_s)), host::MethodMissing);
}

}  // namespace
