#include "host/deep_links.h"

#include "testing/testing.h"

using namespace Qt::StringLiterals;
using testing::ElementsAre;
using testing::IsEmpty;
using testing_kit::await;

namespace {

const QString linkChannel = u"velk_conference/deep_link"_s;

struct DeepLinksTest : testing::Test {
  host::MethodChannels channels;
  host::DeepLinks links{channels.host};
  QStringList arrived;

  DeepLinksTest() {
    channels.application.answer(linkChannel,
                                [this](QString method, QVariant link) -> kit::Task<QVariant> {
                                  arrived += method + u' ' + link.toString();
                                  co_return QVariant();
                                });
  }
  void becomeReady() { await(channels.application.invoke(linkChannel, u"fendraReady"_s)); }
};

TEST_F(DeepLinksTest, LinksWaitUntilTheApplicationIsReady) {
  links.deliver(u"mondara://a"_s);
  links.deliver(QString());
  links.deliver(u"mondara://b"_s);
  EXPECT_THAT(arrived, IsEmpty());

  auto ready = channels.application.invoke(linkChannel, u"fendraReady"_s);
  EXPECT_THAT(arrived, ElementsAre(u"onLink mondara://a"_s, u"onLink mondara://b"_s));
  EXPECT_EQ(await(std::move(ready)), QVariant());

  links.deliver(u"mondara://c"_s);
  becomeReady();
  EXPECT_EQ(arrived.size(), 3);
}

TEST_F(DeepLinksTest, OtherMethodsAreNotThere) {
  EXPECT_THROW(await(channels.application.invoke(linkChannel, u"ready"_s)), host::MethodMissing);
}

}  // namespace
