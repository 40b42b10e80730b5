// Who may record where, and what the room shows of it.
#include "data/failure.h"
#include "data/record.h"
#include "l10n/localization.h"
#include "providers/recording/record_control.h"
#include "providers/signals/local_recording_room.h"
#include "providers/signals/meeting.h"
#include "providers/signals/recording_transition.h"

using namespace providers;
using namespace signals_test;

namespace {

using enum RecordingLocation;

TEST(RecordControl, GoesWhereThePlanAndTheMeetingAllow) {
  const auto none = RecordControl::none();
  const auto toCloud = RecordControl::to(cloud), toDevice = RecordControl::to(local);
  // live, host, plan for cloud, for local, preferred, started, seeded, granted
  const std::pair<RecordInputs, RecordControl> cases[] = {
      {{false, true, true, true, cloud, true, true, true}, none},
      {{true, true, true, true, cloud, true, false, false}, toCloud},
      {{true, true, true, true, cloud, false, true, true}, none},
      {{true, true, true, true, local, true, true, false}, toDevice},
      {{true, true, true, true, local, true, false, false}, none},
      {{true, true, false, true, cloud, true, true, false}, toDevice},
      {{true, true, true, false, local, true, false, false}, toCloud},
      {{true, true, false, false, cloud, true, true, true}, none},
      {{true, false, true, true, cloud, true, true, false}, none},
      {{true, false, false, false, cloud, false, true, true}, toDevice},
      {{true, false, true, true, cloud, true, false, true}, none},
  };
  for (const auto& [inputs, control] : cases)
    EXPECT_EQ(resolveRecordControl(inputs), control) << "case " << &inputs - &cases[0].first;

  for (const auto& [word, location] :
       {std::pair{u"Local"_s, local}, {u"LOCALE"_s, cloud}, {u""_s, cloud}, {u"CLOUD"_s, cloud}})
    EXPECT_EQ(recordingLocationFrom(word), location) << word.toStdString();
}

TEST(RecordControl, FailuresAreToldInTheServicesWords) {
  const auto text = [](const auto& error) {
    return recordingErrorText(std::make_exception_ptr(error));
  };
  const QString generic = u"Couldn't change the recording. Please try again."_s;
  EXPECT_EQ(text(data::Failure(u"Exception: Your storage is full "_s)), u"Your storage is full"_s);
  EXPECT_EQ(text(data::Failure(u"Exception: Server error. Later."_s)), generic);
  EXPECT_EQ(text(data::Failure(u"Failed to start recording"_s)), generic);
  EXPECT_EQ(text(data::Failure(u"plan_limit|recording.storage.gb|10|11|Full"_s)),
            u"Recording storage is full — 10 GB of 10 GB used. Delete a recording, or upgrade, to "
            "record again."_s);
  EXPECT_EQ(text(std::runtime_error("Connection refused")), generic);

  const data::Unavailable offline(u"No internet connection"_s);
  EXPECT_EQ(text(offline), u"No internet connection"_s);
  l10n::Localization::instance().setChosenLanguage(u"fr"_s);
  EXPECT_EQ(text(offline), l10n::texts().meeting_serviceUnreachable());
  l10n::Localization::instance().setChosenLanguage(u"en"_s);
}

using RecordingState = Meeting;

TEST_F(RecordingState, TheSignFollowsTheButtonUntilTheRoomReports) {
  join();
  const auto transition = container.holder(recordingTransitionProvider);
  const auto sign = [&] { return container.read(recordingUiActiveProvider); };

  transition->begin(RecordingTransition::starting);
  EXPECT_TRUE(sign());
  client->room->record(true);
  EXPECT_FALSE(container.read(recordingBusyProvider));
  EXPECT_TRUE(sign());

  transition->begin(RecordingTransition::starting);
  clock->advance(20s);
  transition->begin(RecordingTransition::stopping);
  EXPECT_FALSE(sign());
  clock->advance(29s);
  EXPECT_TRUE(container.read(recordingBusyProvider));
  clock->advance(1s);
  EXPECT_FALSE(container.read(recordingBusyProvider));
  EXPECT_TRUE(sign());  // the room still records
}

TEST_F(RecordingState, ThePictureOfTheRoomIsSeededWholeOrNotAtAll) {
  const auto room = container.holder(localRecordingRoomProvider);
  room->recorderStopped(u"nobody"_s);
  EXPECT_FALSE(room->state().seeded);
  room->permissionChanged({u"u:9"_s}, false);
  EXPECT_TRUE(room->state().seeded);

  room->seed(
      *kit::parseJson(uR"({
      "recording": [{"livekitIdentity": "a", "displayName": "Ann"}, {"livekitIdentity": ""},
                    {"livekitIdentity": "b"}, 7],
      "permitted": [{"canonicalId": "u:1", "displayName": null}, {"displayName": "Nobody"}]})"_s));
  const auto seeded = room->state();
  EXPECT_EQ(seeded.recorders, (QMap<QString, QString>{{u"a"_s, u"Ann"_s}, {u"b"_s, {}}}));
  EXPECT_EQ(seeded.permitted.keys(), QStringList{u"u:1"_s});

  for (const auto& broken : {uR"({"recording": {}})"_s,
                             uR"({"permitted": [{"canonicalId": "u:2", "displayName": 3}]})"_s})
    EXPECT_THROW(room->seed(*kit::parseJson(broken)), data::RecordError);
  EXPECT_EQ(room->state(), seeded);

  join();  // another meeting, of which nothing is known yet
  EXPECT_EQ(room->state(), LocalRecordingRoomState());
}

}  // namespace
