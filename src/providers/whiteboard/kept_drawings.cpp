#include "providers/whiteboard/kept_drawings.h"

#include "kit/log.h"
#include "kit/tasks.h"
#include "kit/worker.h"
#include "providers/account/auth_notifier.h"

using namespace std::chrono_literals;
using namespace Qt::StringLiterals;

namespace providers {
namespace {

using whiteboard::WbBoard;

const QString setting = u"unsaved_whiteboards"_s;
// A service that is being restarted refuses as well, for a while.
constexpr int refusalsAtMost = 5;
// "Not there" is no refusal: something on the way may have forgotten the service for days. But a
// meeting that was deleted never comes back.
constexpr auto missingAtMost = 24h * 7;
// Some copies never show what was written.
constexpr int unseenAtMost = 2;

kit::Json toJson(const KeptDrawings::Drawing& drawing) {
  auto json = drawing.marks->toJson();
  json["meeting"] = drawing.board.meetingId;
  json["board"] = drawing.board.uuid;
  json["title"] = drawing.board.title;
  json["saved"] = drawing.hasCopy;
  json["since"] = (drawing.dueFrom - KeptDrawings::listedWithin).millis();
  json["safe"] = drawing.isSafe;
  return json;
}

KeptDrawings::Drawing fromJson(const kit::Json& json) {
  const auto text = [&](const char* key) { return kit::textMember(json, key).value_or(QString()); };
  return {.board = {.meetingId = text("meeting"), .uuid = text("board"), .title = text("title")},
          .marks = std::make_shared<const WbBoard>(WbBoard::fromJson(json)),
          .hasCopy = kit::boolMember(json, "saved").value_or(false),
          .dueFrom = kit::Instant::utcMillis(kit::integerMember(json, "since").value_or(0)) +
                     KeptDrawings::listedWithin,
          .isSafe = kit::boolMember(json, "safe").value_or(false)};
}

SavedBoard::Content together(const WbBoard& saved, const WbBoard& drawn) {
  const auto board = std::make_shared<WbBoard>(saved);
  board->follow(drawn);
  return board;
}

}  // namespace

KeptDrawings::KeptDrawings(kit::Ref ref)
    : ref_(std::move(ref)),
      storage_(ref_.read(services::storageServiceProvider)),
      clock_(ref_.read(kit::clockProvider)),
      random_(ref_.read(kit::randomProvider)),
      client_(ref_.read(core::apiClientProvider)) {}

void KeptDrawings::start() {
  ref_.listen(
      authNotifierProvider,
      [this](const auto*, const AuthState& account) {
        if (account.isAuthenticated() || account.isUnauthenticated()) resume();
      },
      kit::Fire::atOnceToo);
}

void KeptDrawings::add(const Drawing& drawing, Drawing now) {
  const QString name = kit::SystemRandom().uuid();
  auto drawings = all();
  drawings[name.toStdString()] = toJson(drawing);
  store(drawings);
  save(name, std::move(now)).detach();
}

KeptDrawings::Taken KeptDrawings::takeOut(const QString& meetingId, const QString& boardUuid) {
  WbBoard marks;
  QStringList names;
  const auto drawings = all();
  for (const auto& [key, json] : drawings.items()) {
    if (kit::textMember(json, "meeting") != meetingId) continue;
    if (kit::textMember(json, "board") != boardUuid) continue;
    const auto name = QString::fromStdString(key);
    const bool isTaken = inWork_.contains(name) && !inWork_.value(name);
    if (isTaken) continue;
    // This run may have more of it than is stored.
    const auto known = std::exchange(inWork_[name], nullptr);
    marks.follow(known ? *known : WbBoard::fromJson(json));
    names += name;
  }
  return {std::move(marks), kit::Subscription([weak = weak_from_this(), names] {
            const auto kept = weak.lock();
            if (!kept) return;
            for (const auto& name : names) {
              kept->forget(name);
              kept->inWork_.remove(name);
            }
          })};
}

void KeptDrawings::resume() {
  const auto drawings = all();
  for (const auto& [key, json] : drawings.items()) {
    const auto name = QString::fromStdString(key);
    if (inWork_.contains(name)) continue;
    auto drawing = fromJson(json);
    drawing.board.service = ref_.read(data::whiteboardRepositoryProvider);
    save(name, std::move(drawing)).detach();
  }
}

kit::Task<> KeptDrawings::save(QString name, Drawing drawing) {
  const auto kept = shared_from_this();
  inWork_[name] = drawing.marks;
  int refusals = 0;
  for (kit::Duration pause = 1s; has(name); pause = std::min<kit::Duration>(2 * pause, 1min)) {
    try {
      if (co_await bring(drawing)) forget(name);
    } catch (const std::exception& failure) {
      kit::logWarning(u"Whiteboard final snapshot upload failed: "_s + kit::currentErrorText());
      const bool isOld = clock_->now() - drawing.dueFrom > missingAtMost;
      const bool isRefused = isFinal(failure) || (isMissing(failure) && isOld);
      if (isRefused && ++refusals == refusalsAtMost && has(name)) {
        forget(name);
        if (!drawing.isSafe && ref_.alive()) kit::happened(ref_, drawingLostProvider);
      }
    }
    if (!has(name)) break;
    co_await kit::sleep(
        *clock_, pause + std::chrono::duration_cast<kit::Duration>(pause * random_->fraction()));
  }
  if (inWork_.value(name)) inWork_.remove(name);
}

kit::Task<bool> KeptDrawings::bring(Drawing& drawing) {
  // The program waits for this when it is being closed.
  const auto change = client_->changing();
  auto& board = drawing.board;
  if (board.chatToken.isEmpty())
    board.chatToken = (co_await storage_->getGuestChatToken(board.meetingId)).value_or(QString());
  auto saved = co_await board.read(false);
  if (!saved && drawing.hasCopy) throw core::ApiException(u"what is saved is not shown"_s, 404);
  if (!saved && (drawing.looks-- > 0 || clock_->now().isBefore(drawing.dueFrom))) co_return false;
  if (!saved) saved = std::make_shared<const WbBoard>();
  // What this program has read or written once, a late upload may have taken away again.
  drawing.marks =
      co_await kit::inWorker([saved, drawn = drawing.marks] { return together(*saved, *drawn); });
  const bool isAsBefore = drawing.replaced && drawing.replaced->isLike(*saved);
  drawing.writesUnseen = isAsBefore ? drawing.writesUnseen + 1 : 0;
  if (drawing.marks->isLike(*saved) || drawing.writesUnseen >= unseenAtMost)
    co_return drawing.stillSaving.expired();
  drawing.isSafe = false;  // what is refused here, the others cannot save either
  co_await board.write(drawing.marks);
  drawing.isSafe = true;
  drawing.replaced = saved;
  drawing.dueFrom = clock_->now() + listedWithin;
  co_return false;
}

void KeptDrawings::forget(const QString& name) {
  auto drawings = all();
  if (drawings.erase(name.toStdString()) > 0) store(drawings);
}

kit::Json KeptDrawings::all() const {
  const auto text = storage_->getString(setting);
  const auto drawings = text ? kit::parseJson(*text) : std::nullopt;
  return drawings && drawings->is_object() ? *drawings : kit::Json::object();
}

void KeptDrawings::store(const kit::Json& drawings) const {
  storage_->setString(setting, kit::toJsonText(drawings));
}

const kit::Provider<std::shared_ptr<KeptDrawings>> keptDrawingsProvider{
    "keptDrawings", [](kit::Ref ref) {
      const auto drawings = std::make_shared<KeptDrawings>(ref);
      drawings->start();
      return drawings;
    }};
const kit::Cell<kit::News<>> drawingLostProvider{"drawingLost", {}, kit::Keep::always};

}  // namespace providers
