#include "config/brand_config.h"
#include "config/env_config.h"
#include "testing/testing.h"

using namespace config;
using namespace Qt::StringLiterals;

namespace {

TEST(EnvConfig, OnlyATextThatSaysSomethingOverridesAnAddress) {
  const auto plain = EnvConfig::fromDefines({});
  EXPECT_EQ(EnvConfig::fromDefines({{u"API_BASE_URL"_s, QString()}}), plain);
  const auto changed = EnvConfig::fromDefines({{u"API_BASE_URL"_s, u"https://other.test/api"_s}});
  EXPECT_EQ(changed.apiBaseUrl, u"https://other.test/api"_s);
  EXPECT_EQ(changed.wsBaseUrl, plain.wsBaseUrl);
  EXPECT_EQ(changed.toString(),
            u"EnvConfig(environment: prod, apiBaseUrl: https://other.test/api)"_s);
}

TEST(BrandConfig, AnUnknownKeyGivesTheFirstBrand) {
  EXPECT_EQ(BrandConfig::of(u"nobody"_s).appName, u"Palvora"_s);
  EXPECT_EQ(BrandConfig::of(u"orlen"_s).accent, std::nullopt);
}

}  // namespace
