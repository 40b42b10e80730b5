#include "core/errors/trouble.h"

#include <algorithm>

using namespace Qt::StringLiterals;
using l10n::AppLocalizations;

namespace core {
namespace {

using Words = QString (AppLocalizations::*)() const;

struct Sentence {
  Trouble trouble;
  QStringView english;
  Words words;
};

constexpr Sentence sentences[] = {
    {Trouble::offline, u"No internet connection", &AppLocalizations::meeting_serviceUnreachable},
    {Trouble::timeout, u"Connection timeout. Please check your internet connection.",
     &AppLocalizations::meeting_serviceUnreachable},
    {Trouble::notSecure, u"The connection to the service is not secure",
     &AppLocalizations::error_notSecure},
    {Trouble::proxyWantsPassword, u"The network's proxy asks for a password",
     &AppLocalizations::error_proxyWantsPassword},
    {Trouble::proxySilent, u"The network's proxy does not answer",
     &AppLocalizations::error_proxySilent},
    {Trouble::answerTooLong, u"The service's answer is too long",
     &AppLocalizations::home_actionFailed},
    {Trouble::sentAstray, u"The service sent the call astray",
     &AppLocalizations::home_actionFailed},
    {Trouble::fileGone, u"A file is not there", &AppLocalizations::home_actionFailed},
    {Trouble::cancelled, u"Request was cancelled", &AppLocalizations::home_actionFailed},
    {Trouble::unexpected, u"An unexpected error occurred", &AppLocalizations::home_actionFailed},
    {Trouble::server, u"Server error. Please try again later.", &AppLocalizations::error_server},
    {Trouble::signedOut, u"You are not authorized. Please log in again.",
     &AppLocalizations::error_signedOut},
    {Trouble::notInPlan, u"Not included in your plan.", &AppLocalizations::error_notInPlan},
    {Trouble::notAllowed, u"You do not have permission to perform this action.",
     &AppLocalizations::error_notAllowed},
    {Trouble::notFound, u"Meeting not found.", &AppLocalizations::meeting_notFound},
    {Trouble::changedMeanwhile, u"A conflict occurred. The meeting may have been modified.",
     &AppLocalizations::error_changedMeanwhile},
    {Trouble::badRequest, u"Invalid request. Please check your input.",
     &AppLocalizations::error_badInput},
    {Trouble::badInput, u"Validation failed. Please check your input.",
     &AppLocalizations::error_badInput},
};

// At the door of a meeting.
constexpr std::pair<QStringView, Words> refusals[] = {
    {u"Invalid token request.", &AppLocalizations::error_badInput},
    {u"Access denied.", &AppLocalizations::waitingDeniedTitle},
    {u"Meeting is not ready to start.", &AppLocalizations::meeting_notStartedTitle},
};

// What begins so says no more than that something has failed.
constexpr QStringView empty[] = {u"An error occurred", u"Failed to ", u"Unexpected error while "};

}  // namespace

QString textOf(Trouble trouble) {
  return std::ranges::find(sentences, trouble, &Sentence::trouble)->english.toString();
}

std::optional<QString> translated(const AppLocalizations& texts, const QString& text) {
  const auto known = std::ranges::find(sentences, QStringView(text), &Sentence::english);
  if (known != std::end(sentences)) return (texts.*known->words)();
  for (const auto& [english, words] : refusals)
    if (text == english) return (texts.*words)();
  if (std::ranges::any_of(empty, [&](QStringView start) { return text.startsWith(start); }))
    return texts.home_actionFailed();
  return std::nullopt;
}

}  // namespace core
