#include "ui/room/reactions/reactions_model.h"

#include "providers/room_session/hand_raise.h"
#include "testing/meeting.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace {

using Reactions = testing_kit::Meeting;

TEST_F(Reactions, AHandThatNobodyWouldSeeStaysDownAndSaysWhy) {
  join();
  ui::ReactionsModel model;
  model.setProperty("meetingId", u"m1"_s);
  model.startWith(container);
  model.toggleHand();
  EXPECT_FALSE(container.read(providers::localHandRaisedProvider));
  EXPECT_EQ(ui::Toasts::instance().message(), u"Connecting to realtime channel..."_s);
}

}  // namespace
