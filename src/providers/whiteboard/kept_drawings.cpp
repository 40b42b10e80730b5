#include "providers/whiteboard/kept_drawings.h"

#include "kit/tasks.h"
#include "providers/account/auth_notifier.h"
#include "providers/whiteboard/board_sync.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

const QString setting = u"unsaved_whiteboards"_s;

kit::Json toJson(const KeptDrawings::Drawing& drawing) {
  auto ops = kit::Json::array();
  for (const auto& op : drawing.ops) ops.push_back(op.toJson());
  return {{"meeting", drawing.meetingId},
          {"board", drawing.boardUuid},
          {"title", drawing.title},
          {"ops", std::move(ops)}};
}

KeptDrawings::Drawing fromJson(const kit::Json& json) {
  const auto text = [&](const char* key) { return kit::textMember(json, key).value_or(QString()); };
  KeptDrawings::Drawing drawing{text("meeting"), text("board"), text("title"), {}};
  if (const auto* ops = kit::member(json, "ops"); ops && ops->is_array())
    for (const auto& entry : *ops)
      if (const auto op = whiteboard::WbOp::fromJson(entry)) drawing.ops += *op;
  return drawing;
}

}  // namespace

KeptDrawings::KeptDrawings(kit::Ref ref)
    : ref_(std::move(ref)), storage_(ref_.read(services::storageServiceProvider)) {}

void KeptDrawings::start() {
  ref_.listen(
      authNotifierProvider,
      [this](const auto*, const AuthState& account) {
        if (account.isAuthenticated() || account.isUnauthenticated()) resume();
      },
      kit::Fire::atOnceToo);
}

void KeptDrawings::resume() {
  const auto drawings = all();
  for (const auto& [key, drawing] : drawings.items()) {
    const auto name = QString::fromStdString(key);
    if (inWork_.contains(name)) continue;
    inWork_ += name;
    kit::spawn(resume(name, fromJson(drawing)), u"[whiteboard] what was drawn before"_s);
  }
}

kit::Task<> KeptDrawings::resume(QString name, Drawing drawing) {
  const auto kept = shared_from_this();
  const auto token = co_await storage_->getGuestChatToken(drawing.meetingId);
  const auto epoch = drawing.ops.isEmpty() ? 0 : drawing.ops.first().epoch;
  const auto sync =
      std::make_shared<BoardSync>(ref_, drawing.meetingId, drawing.boardUuid,
                                  std::make_shared<whiteboard::WbBoard>(epoch, drawing.ops));
  sync->setTitle(drawing.title);
  sync->setChatToken(token.value_or(QString()));
  co_await sync->finish(kept, name);
}

QString KeptDrawings::keep(const Drawing& drawing) {
  const QString name = kit::SystemRandom().uuid();
  inWork_ += name;
  auto drawings = all();
  drawings[name.toStdString()] = toJson(drawing);
  store(drawings);
  return name;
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

}  // namespace providers
