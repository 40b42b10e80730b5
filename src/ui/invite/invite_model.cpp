#include "ui/invite/invite_model.h"

#include "data/models/names.h"
#include "providers/contacts/contacts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;

QString initialOf(const Invitee& invitee) { return data::firstLetter(invitee.name.trimmed()); }

}  // namespace

void InviteOffers::setOffers(const QList<Offer>& offers) {
  beginResetModel();
  offers_ = offers;
  endResetModel();
}

int InviteOffers::rowCount(const QModelIndex& parent) const {
  return parent.isValid() ? 0 : static_cast<int>(offers_.size());
}

QVariant InviteOffers::data(const QModelIndex& index, int role) const {
  const auto& [who, contact] = offers_[index.row()];
  switch (role - Qt::UserRole) {
    case 0:
      return who.name.isEmpty() ? who.email : who.name;
    case 1:
      return contact ? who.addressBelowName() : QString();
    case 2:
      return contact ? contact->initials() : QString();
    case 3:
      return contact ? contact->profilePictureUrl.value_or(QString()) : QString();
    default:
      return !contact;
  }
}

QHash<int, QByteArray> InviteOffers::roleNames() const {
  return {{Qt::UserRole, "title"},
          {Qt::UserRole + 1, "subtitle"},
          {Qt::UserRole + 2, "initials"},
          {Qt::UserRole + 3, "picture"},
          {Qt::UserRole + 4, "typed"}};
}

InviteModel::InviteModel(QObject* parent)
    : PageModel(parent),
      people_([](const Invitee& one) { return one.email.toLower(); },
              {{"name", &Invitee::name}, {"email", &Invitee::email}, {"initials", initialOf}}) {}

void InviteModel::start() {
  // They may have changed elsewhere since somebody needed them last.
  container().invalidate(providers::contactsNotifierProvider);
  follow(providers::contactsNotifierProvider, [this](const providers::ContactsState& state) {
    contacts_ = state.data().value_or(QList<data::ContactModel>());
    findOffers();
  });
}

void InviteModel::setInvitees(const QList<Invitee>& invitees) {
  QList<Invitee> once;
  QSet<Invitee> seen;
  for (const auto& invitee : invitees) {
    if (seen.contains(invitee)) continue;
    seen += invitee;
    once += invitee;
  }
  people_.setRows(once);
  findOffers();
  Q_EMIT inviteesChanged();
}

bool InviteModel::isInvited(const QString& email) const {
  return invitees().contains(Invitee::typed(email.trimmed()));
}

void InviteModel::add(const Invitee& invitee) {
  if (!isInvited(invitee.email)) setInvitees(invitees() + QList{invitee});
}

void InviteModel::remove(const QString& email) {
  auto left = invitees();
  left.removeIf([&](const auto& one) { return one.email == email; });
  setInvitees(left);
}

void InviteModel::setText(const QString& text) {
  if (text == text_) return;
  error_ = nullptr;
  text_ = takeFinished(text);
  if (text_ != text) setSearch(text_);  // the field is about to show it
  Q_EMIT changed();
}

void InviteModel::setSearch(const QString& text) {
  if (std::exchange(search_, text) != text) findOffers();
}

QString InviteModel::takeFinished(const QString& text) {
  const auto finished = endOfFinished(text);
  if (finished == 0) return text;
  auto [people, unread] = readInvitees(text.left(finished));
  if (!people.isEmpty()) setInvitees(invitees() + people);
  QString rest = text.mid(finished);
  while (!rest.isEmpty() && rest.front().isSpace()) rest.remove(0, 1);
  if (unread.isEmpty()) return rest;
  error_ = &Texts::contactInvalidEmailAddress;
  return people.isEmpty() ? text : (unread << rest).join(u", "_s);
}

void InviteModel::clearText() {
  text_.clear();
  search_.clear();
  error_ = nullptr;
  findOffers();
}

void InviteModel::findOffers() {
  const QString query = search_.trimmed().toLower();
  QList<InviteOffers::Offer> offers;
  QSet<QString> invited;
  for (const auto& invitee : invitees()) invited += invitee.email.toLower();
  const auto typed = Invitee::read(search_);
  bool known = false;
  for (const auto& contact : std::as_const(contacts_)) {
    const QString email = contact.contactEmail.toLower();
    if (email.isEmpty() || invited.contains(email)) continue;
    const bool isTyped = typed && *typed == Invitee::typed(email);
    if (!isTyped && !contact.contactName.toLower().contains(query) && !email.contains(query))
      continue;
    known = known || isTyped;
    offers += {{contact.label(), contact.contactEmail}, contact};
  }
  if (typed && !known && !invited.contains(typed->email.toLower()))
    offers.prepend({*typed, std::nullopt});
  offers_.setOffers(offers);
  Q_EMIT changed();
}

void InviteModel::take(int offer) {
  const auto& offers = offers_.offers();
  if (offer < 0 || offer >= offers.size()) return;
  const auto who = offers[offer].who;
  add(who);
  clearText();
}

// A whole address means itself, even when it is a part of somebody else's.
void InviteModel::submit() {
  const bool isSearch = !text_.trimmed().isEmpty() && !Invitee::read(text_);
  if (isSearch && offers_.offers().size() == 1) return take(0);
  takeAddress();
}

void InviteModel::takeAddress() {
  if (text_.trimmed().isEmpty()) return;
  const auto& offers = offers_.offers();
  if (const auto typed = Invitee::read(text_)) {
    const auto exact = std::ranges::find(offers, *typed, &InviteOffers::Offer::who);
    if (exact != offers.end()) add(exact->who);
    return clearText();
  }
  error_ = &Texts::contactInvalidEmailAddress;
  Q_EMIT changed();
}

}  // namespace ui
