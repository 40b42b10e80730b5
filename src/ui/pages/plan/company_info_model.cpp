/*
 * Keeps the form for the billing profile. Each Entry ties a member of BillingProfile to its label,
 * its longest length and its FormField, and loading, showing, checking and saving all walk the
 * same entries_. A new field therefore needs just one more add() in the constructor, where the
 * order of the calls is the order on the page.
 */
#include "company_info_model.h"

#include "core/utils/email_validation.h"
#include "data/repositories/billing_repository.h"
#include "plan_texts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using data::BillingProfile;
using Texts = l10n::AppLocalizations;

Message billingEmail(const QString& text) {
  if (text.trimmed().isEmpty()) return &Texts::purchase_fieldRequired;
  return core::isValidEmail(text) ? nullptr : &Texts::purchase_emailInvalid;
}

// Digits with whatever people set between them.
Message billingPhone(const QString& text) {
  static const QRegularExpression pattern(uR"(\A\+?[0-9 ()./-]+\z)"_s);
  const QString number = text.trimmed();
  if (number.isEmpty()) return &Texts::purchase_fieldRequired;
  // Counted apart from the pattern, which does not tell digits from separators: "+880 (17) 1234"
  // has 9 digits and passes, "12-34" has 4 and is refused.
  const auto digits = std::ranges::count_if(number, [](QChar c) { return c.isDigit(); });
  return pattern.match(number).hasMatch() && digits >= 6 && digits <= 15
             ? nullptr
             : &Texts::purchase_phoneInvalid;
}

}  // namespace

CompanyInfoModel::CompanyInfoModel() {
  const auto add = [this](QString BillingProfile::*member, Message label, qsizetype longest,
                          FormField::Rule rule = required(&Texts::purchase_fieldRequired)) {
    // Each Entry has its own allocation, so the field pointers that fields() hands out stay valid
    // when the vector grows.
    entries_.emplace_back(new Entry{member, label, longest, FormField(std::move(rule))});
    // The Entry still owns the field: entries_ goes before the QObject base does, and a dying
    // child takes itself off its parent's list.
    entries_.back()->field.setParent(this);
  };
  add(&BillingProfile::name, &Texts::purchase_contactName, 100);
  add(&BillingProfile::email, &Texts::purchase_email, 254, billingEmail);
  add(&BillingProfile::phone, &Texts::purchase_phone, 30, billingPhone);
  add(&BillingProfile::addressLine, &Texts::purchase_address, 255);
  add(&BillingProfile::city, &Texts::purchase_city, 100);
  add(&BillingProfile::postcode, &Texts::purchase_postcode, 20);
  add(&BillingProfile::country, &Texts::purchase_country, 100);
}

void CompanyInfoModel::start() { kit::spawn(load(), u"[plans] loading the billing profile"_s); }

// Without the one of the last purchase the fields are empty.
kit::Task<> CompanyInfoModel::load() {
  const auto open = life();
  const auto profile = co_await container().read(data::billingRepositoryProvider)->profile();
  if (!open) co_return;
  // Only empty fields are filled, so what somebody typed during the wait stays.
  if (profile)
    for (const auto& entry : entries_)
      if (entry->field.text().isEmpty()) entry->field.setText((*profile).*entry->member);
  keepDraft();
}

QVariantList CompanyInfoModel::fields() {
  QVariantList list;
  for (const auto& entry : entries_)
    list += QVariantMap{{u"field"_s, QVariant::fromValue(&entry->field)},
                        {u"label"_s, shown(entry->label)}};
  return list;
}

// Goes on after the first wrong field so that every field gets checked; the focus goes to the
// first wrong one in page order.
bool CompanyInfoModel::check() {
  FormField* wrong = nullptr;
  for (const auto& entry : entries_) {
    auto& field = entry->field;
    bool right = field.check();
    // Measured on the trimmed text, since that is what save() sends, and only once the field's own
    // rule has passed, so that the refusal of that rule stays.
    if (right && field.trimmed().size() > entry->longest) {
      right = false;
      field.refuse(
          [longest = int(entry->longest)] { return l10n::texts().purchase_fieldTooLong(longest); });
    }
    if (!right && !wrong) wrong = &field;
  }
  if (wrong) Q_EMIT wrong->focusWanted();
  return !wrong;
}

void CompanyInfoModel::save() {
  if (busy() || !check()) return;
  reopen();
  submit({}, [this] {
    BillingProfile profile;
    for (const auto& entry : entries_) profile.*entry->member = entry->field.trimmed();
    return billed(container().read(data::billingRepositoryProvider)->saveProfile(profile));
  });
}

}  // namespace ui
