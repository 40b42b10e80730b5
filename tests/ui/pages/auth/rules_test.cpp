#include "account_rules.h"
#include "testing/testing.h"

using namespace ui;
using namespace Qt::StringLiterals;
using Texts = l10n::AppLocalizations;

namespace {

QString times(int count, QChar c = u'a') { return QString(count, c); }

TEST(AccountRules, SayWhatIsWrong) {
  const FormField password{nullptr};
  const struct {
    FormField::Rule rule;
    QString text;
    Message wrong;
  } cases[] = {
      {rules::fullName, u"  "_s, &Texts::authNameRequired},
      {rules::fullName, u"Ada"_s, nullptr},
      {rules::fullName, u"Ada "_s + times(101), &Texts::authNameTooLong},
      {rules::fullName, times(100) + u' ' + times(100), nullptr},
      {rules::organization, times(400, u' '), nullptr},
      {rules::organization, times(256), &Texts::authOrganizationNameTooLong},
      {rules::newEmail, u" "_s, &Texts::authEmailRequired},
      {rules::newEmail, u" ada@example.org "_s, nullptr},
      {rules::newEmail, u"ada@example"_s, &Texts::contactEmailInvalid},
      {rules::newEmail, u"ada@example.org\n.x"_s, &Texts::contactEmailInvalid},
      {rules::newEmail, times(89) + u"@example.org"_s, &Texts::authEmailTooLong},
      {rules::knownEmail, times(89) + u"@example.org"_s, nullptr},
      {rules::newUserName, u" ab "_s, &Texts::authUsernameTooShort},
      {rules::newUserName, u" abc "_s, nullptr},
      {rules::newPassword, times(7), &Texts::authPasswordTooShort},
      {rules::newPassword, times(8, u' '), nullptr},
      {rules::newPassword, times(200), nullptr},
      {rules::repeats(password), u"other"_s, &Texts::authPasswordsDoNotMatch},
  };
  for (const auto& c : cases)
    EXPECT_EQ(shown(c.rule(c.text)), shown(c.wrong)) << c.text.toStdString();
}

TEST(AccountRules, TheLastWordIsTheLastName) {
  using Pair = std::pair<QString, QString>;
  EXPECT_EQ(rules::splitName(u"  Ada "_s), Pair(u"Ada"_s, QString()));
  EXPECT_EQ(rules::splitName(u"Ada King  Lovelace"_s), Pair(u"Ada King"_s, u"Lovelace"_s));
}

}  // namespace
