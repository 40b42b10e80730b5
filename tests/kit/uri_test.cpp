#include "kit/uri.h"
#include "testing/testing.h"

using kit::Uri;

namespace {

TEST(Uri, TakesAddressesApartAsWritten) {
  const auto link =
      Uri::parse(QStringLiteral("Mondara://123456789/a%2Fb/?pwd=x+y%2B&pwd=z#/join/ABC"));
  ASSERT_TRUE(link);
  EXPECT_EQ(link->scheme, u"mondara");
  EXPECT_EQ(link->host, u"123456789") << "a number is a name here, not an address";
  EXPECT_EQ(link->pathSegments, (QStringList{"a/b", ""}));
  EXPECT_EQ(link->query.front().second, u"x y+");
  EXPECT_EQ(link->queryValue(u"pwd"), u"z");
  EXPECT_EQ(link->fragment, u"/join/ABC");

  const auto plain = Uri::parse(QStringLiteral("join/ABC"));
  ASSERT_TRUE(plain);
  EXPECT_TRUE(plain->scheme.isEmpty());
  EXPECT_EQ(plain->pathSegments, (QStringList{"join", "ABC"}));

  for (const auto* broken : {"100%", "http://host:99999/", "1a:b", "http://[::1/"})
    EXPECT_FALSE(Uri::parse(QString::fromUtf8(broken))) << broken;
}

TEST(Uri, OpensOnlyWebAddresses) {
  EXPECT_TRUE(kit::isWebAddress(QStringLiteral("HTTPS://example.org/setup")));
  for (const auto* refused :
       {"file:///etc/passwd", "javascript:alert(1)", "https:///x", "example.org", ""})
    EXPECT_FALSE(kit::isWebAddress(QString::fromUtf8(refused))) << refused;
}

TEST(Uri, EscapesWhatWouldChangeAPath) {
  EXPECT_EQ(kit::encodeSegment(QStringLiteral("ab-12_X.~")), u"ab-12_X.~");
  EXPECT_EQ(kit::encodeSegment(QStringLiteral("../a b?c")), u"..%2Fa%20b%3Fc");
  EXPECT_NE(kit::encodeSegment(QStringLiteral("..")), u"..");
}

}  // namespace
