#include "providers/whiteboard/whiteboard_state.h"

#include "data/record.h"

namespace providers {
namespace {

using data::field;
using Session = WhiteboardSession;

constexpr data::Field<Session> sessionFields[] = {
    field<&Session::boardUuid>,  field<&Session::state>,          field<&Session::title>,
    field<&Session::epoch>,      field<&Session::allowAllDraw>,   field<&Session::openedByChatId>,
    field<&Session::openedAtMs>, field<&Session::breakoutRoomId>,
};

}  // namespace

WhiteboardSession WhiteboardSession::fromJson(const kit::Json& json) {
  return data::readRecord(json, sessionFields);
}

kit::Json WhiteboardSession::toJson() const { return data::writeRecord(*this, sessionFields); }

}  // namespace providers
