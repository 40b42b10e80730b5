#include "router/router.h"

#include "kit/log.h"

using namespace Qt::StringLiterals;

namespace router {
namespace {

constexpr int longestRedirectChain = 8;

// The home shell is one page, whichever branch it shows.
bool isSamePage(const Page& page, const Match& match) {
  const auto& shown = page.match;
  if (shown.route->branch >= 0 && match.route->branch >= 0) return true;
  return shown.route == match.route && shown.path == match.path && !match.route->startsAnew;
}

}  // namespace

void Router::go(const QString& location, const QVariant& extra) {
  kit::spawn(open(0, location, extra, std::nullopt), u"[router] going"_s);
}

kit::Task<QVariant> Router::push(QString location, QVariant extra) {
  const kit::Completer<QVariant> result;
  kit::spawn(open(pages_.size(), std::move(location), std::move(extra), result),
             u"[router] pushing"_s);
  co_return co_await result;
}

void Router::replace(const QString& location, const QVariant& extra) {
  kit::spawn(open(std::max<qsizetype>(pages_.size() - 1, 0), location, extra, std::nullopt),
             u"[router] replacing"_s);
}

void Router::pop(const QVariant& result) {
  if (!canPop()) return;
  kit::spawn(
      [](Router* self, QVariant result) -> kit::Task<> {
        const auto token = self->navigation_.next();
        const auto last = self->pages_.size() - 1;
        const bool mayLeave = co_await self->mayLeaveFrom(last);
        if (!mayLeave || !token.current()) co_return;
        // What lies below was opened by somebody who may have signed out since.
        const QString below = self->pages_[last - 1].match.path;
        const auto& redirect = self->rules_.redirect;
        if (const auto instead = redirect ? redirect(below) : std::nullopt)
          co_return self->go(*instead);
        const Page closed = self->pages_.takeLast();
        Q_EMIT self->changed();
        closed.result.complete(result);
      }(this, result),
      u"[router] closing a page"_s);
}

void Router::goBranch(int branch) {
  const bool again = !pages_.isEmpty() && pages_.back().match.route->branch == branch;
  const auto& left = branches_[branch].location;
  go(again || left.isEmpty() ? branchRoute(branch).pattern : left);
}

void Router::refresh() {
  if (pages_.isEmpty() || !rules_.redirect) return;
  if (const auto target = rules_.redirect(pages_.back().match.path)) go(*target);
}

std::optional<Router::Target> Router::resolve(QString location, const QVariant& extra) const {
  for (int i = 0; i < longestRedirectChain; ++i) {
    const auto found = match(location, extra);
    if (!found) return std::nullopt;
    const auto instead = rules_.redirect ? rules_.redirect(found->path) : std::nullopt;
    if (!instead) return Target{location, *found};
    location = *instead;
  }
  kit::logError(u"[router] redirects lead in a circle at "_s + location);
  return std::nullopt;
}

kit::Task<bool> Router::mayLeaveFrom(qsizetype first) {
  for (qsizetype i = pages_.size() - 1; i >= first; --i) {
    if (i >= pages_.size()) co_return false;
    const Page page = pages_[i];
    if (!page.match.route->asksBeforeExit || !rules_.mayLeave) continue;
    const bool mayLeave = co_await rules_.mayLeave(page);
    if (!mayLeave) co_return false;
  }
  co_return true;
}

kit::Task<> Router::open(qsizetype keep, QString location, QVariant extra,
                         std::optional<kit::Completer<QVariant>> result) {
  const auto token = navigation_.next();
  auto target = resolve(location, extra);
  // A location that nothing answers to leads home.
  if (!target) target = resolve(u"/home"_s, {});
  if (!target) co_return;
  const bool stays = keep < pages_.size() && isSamePage(pages_[keep], target->match);
  const bool mayLeave = co_await mayLeaveFrom(stays ? keep + 1 : keep);
  if (!mayLeave || !token.current()) {
    if (result) result->complete(QVariant());
    co_return;
  }
  place(keep, std::move(*target), std::move(result));
}

void Router::place(qsizetype keep, Target target, std::optional<kit::Completer<QVariant>> result) {
  const bool stays = keep < pages_.size() && isSamePage(pages_[keep], target.match);
  QList<Page> closed;
  while (pages_.size() > keep + (stays ? 1 : 0)) closed += pages_.takeLast();
  if (stays) {
    pages_[keep].location = target.location;
    pages_[keep].match = target.match;
  } else {
    pages_ += Page{nextKey_++, target.location, target.match,
                   result.value_or(kit::Completer<QVariant>())};
  }
  rememberBranches();
  Q_EMIT changed();
  for (const auto& page : closed) page.result.complete(QVariant());
}

void Router::rememberBranches() {
  const auto shell = std::find_if(pages_.begin(), pages_.end(),
                                  [](const Page& page) { return page.match.route->branch >= 0; });
  if (shell == pages_.end())
    branches_ = QList<Branch>(branchCount);
  else
    branches_[shell->match.route->branch] = {shell->location, shell->match};
}

}  // namespace router
