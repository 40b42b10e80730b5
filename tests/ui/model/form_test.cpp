#include "testing/testing.h"
#include "ui/model/form_field.h"

using namespace ui;
using namespace Qt::StringLiterals;
using Texts = l10n::AppLocalizations;

TEST(Form, LeadsToTheFirstWrongFieldAndForgivesAnEdit) {
  const auto required = [](const QString& text) -> Message {
    return text.isEmpty() ? &Texts::authEmailRequired : nullptr;
  };
  FormField first(required), second(required), third(required);
  first.setText(u"Ada"_s);
  int led = 0;
  QObject::connect(&second, &FormField::focusWanted, [&] { ++led; });
  QObject::connect(&third, &FormField::focusWanted, [&] { led += 10; });
  EXPECT_FALSE(checkAll({&first, &second, &third}));
  EXPECT_EQ(led, 1);
  EXPECT_EQ(second.error(), u"Please enter your email"_s);
  EXPECT_FALSE(third.error().isEmpty());

  l10n::Localization::instance().setChosenLanguage(u"fr"_s);
  EXPECT_EQ(second.error(), l10n::lookupAppLocalizations(u"fr"_s).authEmailRequired());
  l10n::Localization::instance().setChosenLanguage(u"en"_s);

  second.setText(u"a"_s);
  EXPECT_EQ(second.error(), QString());
}
