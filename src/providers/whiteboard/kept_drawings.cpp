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

kit::Json toJson(const KeptDrawings::Drawing& drawing) {
  auto ops = kit::Json::array();
  for (const auto& op : drawing.ops) ops.push_back(op.toJson());
  return {{"meeting", drawing.board.meetingId},
          {"board", drawing.board.uuid},
          {"title", drawing.board.title},
          {"ops", std::move(ops)}};
}

KeptDrawings::Drawing fromJson(const kit::Json& json) {
  const auto text = [&](const char* key) { return kit::textMember(json, key).value_or(QString()); };
  KeptDrawings::Drawing drawing{
      {.meetingId = text("meeting"), .uuid = text("board"), .title = text("title")}, {}};
  if (const auto* ops = kit::member(json, "ops"); ops && ops->is_array())
    for (const auto& entry : *ops)
      if (const auto op = whiteboard::WbOp::fromJson(entry)) drawing.ops += *op;
  return drawing;
}

// What others have saved, and what was drawn here. Nobody else's marks go with a clear that comes
// so late.
SavedBoard::Content together(const WbBoard& saved, const SavedBoard::Content& seen,
                             const QList<whiteboard::WbOp>& ops) {
  const auto board = std::make_shared<WbBoard>(saved);
  if (seen) board->follow(*seen);
  for (const auto& op : ops)
    if (!op.as<whiteboard::WbClear>()) board->apply(op);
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

void KeptDrawings::add(const Drawing& drawing, SavedBoard::Content seen) {
  const QString name = kit::SystemRandom().uuid();
  auto drawings = all();
  drawings[name.toStdString()] = toJson(drawing);
  store(drawings);
  inWork_ += name;
  save(name, drawing, std::move(seen)).detach();
}

void KeptDrawings::resume() {
  const auto drawings = all();
  for (const auto& [key, json] : drawings.items()) {
    const auto name = QString::fromStdString(key);
    if (inWork_.contains(name)) continue;
    inWork_ += name;
    auto drawing = fromJson(json);
    drawing.board.service = ref_.read(data::whiteboardRepositoryProvider);
    save(name, std::move(drawing), nullptr).detach();
  }
}

kit::Task<> KeptDrawings::save(QString name, Drawing drawing, SavedBoard::Content seen) {
  const auto kept = shared_from_this();
  for (kit::Duration pause = 1s; has(name); pause = std::min<kit::Duration>(2 * pause, 1min)) {
    try {
      // The program waits for this when it is being closed.
      const auto change = client_->changing();
      auto& token = drawing.board.chatToken;
      if (token.isEmpty())
        token = (co_await storage_->getGuestChatToken(drawing.board.meetingId)).value_or(QString());
      const auto saved = co_await drawing.board.read();
      const auto whole = co_await kit::inWorker(
          [saved, seen, ops = drawing.ops] { return together(*saved, seen, ops); });
      seen.reset();
      if (!whole->hasSameMarks(*saved)) co_await drawing.board.write(whole);
      forget(name);
    } catch (const std::exception& failure) {
      kit::logWarning(u"Whiteboard final snapshot upload failed: "_s + kit::currentErrorText());
      if (isFinal(failure) && has(name)) {
        forget(name);
        // While everybody saw the same, the others have what was drawn here.
        if (!seen && ref_.alive()) kit::happened(ref_, drawingLostProvider);
      }
    }
    if (!has(name)) break;
    seen.reset();  // others may draw more from now on
    co_await kit::sleep(
        *clock_, pause + std::chrono::duration_cast<kit::Duration>(pause * random_->fraction()));
  }
  inWork_.remove(name);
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
