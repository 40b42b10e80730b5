#include "providers/rights/person_facts.h"
#include "services/media/meeting.h"

using namespace devices_test;
using media::TrackKind;

namespace {

class Company : public devices_test::Meeting {
 protected:
  void SetUp() override {
    join(false, false);
    client->room->join({.sid = u"PA_1"_s, .identity = u"ann"_s});
    offer(u"voice"_s, Source::microphone);
    offer(u"face"_s, Source::camera);
    offer(u"slides"_s, Source::screenShare);
  }
  void offer(const QString& sid, Source source) {
    const auto kind = source == Source::microphone ? TrackKind::audio : TrackKind::video;
    client->room->offer(u"ann"_s, {.sid = sid, .kind = kind, .source = source});
  }
  // As an outage does with what cannot be published again.
  void loseTracks() {
    for (const auto& one : std::vector(state().localParticipant()->publications))
      client->room->withdraw(u"me"_s, one.sid, true);
    deliverEvents();
  }
  QStringList received() const {
    QStringList all;
    for (const auto& one : client->room->remoteParticipants().front().publications)
      if (one.subscribed) all += one.sid;
    return all;
  }
  const std::shared_ptr<RemoteSubscriptions> subscriptions =
      container.read(remoteSubscriptionsProvider);
};

TEST_F(Company, IsHeardAlwaysAndSeenWhereShown) {
  EXPECT_EQ(received(), (QStringList{u"voice"_s, u"slides"_s}));
  subscriptions->updateVideoSubscriptions({{u"PA_1"_s, {}}});
  EXPECT_EQ(received(), (QStringList{u"voice"_s, u"face"_s, u"slides"_s}));
}

TEST_F(Company, IsPausedWhileNobodySeesIt) {
  const auto show = [&](RemoteSubscriptions::Shown people) {
    client->calls().clear();
    subscriptions->updateVideoSubscriptions(std::move(people));
    pass(250ms);
    return client->calls();
  };
  const QSize small(320, 180), large(1280, 720);
  EXPECT_EQ(show({{u"PA_1"_s, small}}),
            (QStringList{u"setSubscribed face true"_s, u"setShown face 320x180"_s}));
  EXPECT_EQ(show({}), (QStringList{u"setShown face nowhere"_s}));
  EXPECT_EQ(show({{u"PA_1"_s, large}}), (QStringList{u"setShown face 1280x720"_s}));
  subscriptions->updateRecorded({{u"PA_1"_s, small}});
  EXPECT_EQ(show({}), (QStringList{u"setShown face 320x180"_s})) << "it is recorded";
  subscriptions->updateRecorded({});
  pass(5min);
  EXPECT_TRUE(received().contains(u"face"_s)) << "who gives it back may not get it again";
}

TEST_F(Company, IsNotReceivedWhereNobodyCouldSeeOrHearIt) {
  const auto arrive = [&](const QString& who, const QString& metadata) {
    client->room->join({.sid = u"PA_"_s + who, .identity = who, .metadata = metadata});
  };
  const auto offerAs = [&](const QString& who, media::Publication one) {
    one.kind = one.source == Source::microphone ? TrackKind::audio : TrackKind::video;
    client->room->offer(who, one);
  };
  arrive(u"eve"_s, uR"({"waitingRoom": true})"_s);
  offerAs(u"eve"_s, {.sid = u"too early"_s, .source = Source::microphone});
  arrive(u"sam"_s, {});
  for (const auto source : {Source::microphone, Source::camera, Source::screenShare})
    offerAs(
        u"sam"_s,
        {.sid = u"secret"_s + QString::number(int(source)), .source = source, .encrypted = true});
  arrive(u"kim"_s, {});
  offerAs(u"kim"_s, {.sid = u"unknown codec"_s, .source = Source::camera, .refused = true});
  offer(u"second face"_s, Source::camera);
  client->calls().clear();
  subscriptions->updateVideoSubscriptions({{u"PA_1"_s, {}}, {u"PA_sam"_s, {}}, {u"PA_kim"_s, {}}});
  settle();
  pass(20s);
  EXPECT_EQ(client->calls(), (QStringList{u"setSubscribed face true"_s}));

  client->room->mute(u"ann"_s, u"face"_s);
  settle();
  EXPECT_TRUE(received().contains(u"second face"_s)) << "it is the one that is on";
}

TEST_F(Company, HasNoBlackPicturesForWhoMayReceiveNone) {
  subscriptions->updateVideoSubscriptions({{u"PA_1"_s, {}}});
  settle();
  const auto isSeen = [&] { return state().participants()[1].face()->track != nullptr; };
  for (const bool may : {true, false, true}) {
    client->room->permit({.canSubscribe = may});
    EXPECT_EQ(isSeen(), may);
  }
}

TEST_F(Company, IsSharpAlsoOnAPhoneThatWasTurned) {
  client->room->offer(
      u"ann"_s,
      {.sid = u"phone"_s, .kind = TrackKind::video, .source = Source::camera, .size = {720, 1280}});
  client->room->mute(u"ann"_s, u"face"_s);
  const auto asksFor = [&](QSize shown) {
    client->calls().clear();
    subscriptions->updateVideoSubscriptions({{u"PA_1"_s, shown}});
    pass(1s);
    return client->calls().last();
  };
  EXPECT_EQ(asksFor({560, 315}), u"setShown phone 315x560"_s);
  EXPECT_EQ(asksFor({300, 500}), u"setShown phone 300x500"_s);
}

TEST_F(Company, IsNotAskedForOnPagesThatOnlyFlyBy) {
  client->calls().clear();
  for (int page = 0; page < 20; ++page) {
    subscriptions->updateVideoSubscriptions({});
    subscriptions->updateVideoSubscriptions({{u"PA_1"_s, {}}});
    pass(10ms);
  }
  pass(1s);
  EXPECT_EQ(client->calls(), (QStringList{u"setSubscribed face true"_s}));
}

TEST_F(Company, IsAskedForItsSoundAgain) {
  settle();
  client->room->refuse(u"ann"_s, u"voice"_s);
  LogLines log;
  pass(5s);
  EXPECT_TRUE(log.contain(u"Audio not subscribed for ann"_s));
  EXPECT_TRUE(received().contains(u"voice"_s));
  await(session->disconnect());
  client->calls().clear();
  pass(20s);
  EXPECT_TRUE(client->calls().isEmpty()) << "a left meeting is left alone";
}

TEST_F(Company, IsAskedForAnewWhenItsMediaDoesNotCome) {
  settle();
  client->room->deliversTracks = false;
  subscriptions->updateVideoSubscriptions({{u"PA_1"_s, {}}});
  settle();
  client->calls().clear();
  pass(5s);
  EXPECT_EQ(client->calls(), QStringList()) << "it may be on its way";
  client->room->deliversTracks = true;
  pass(5s);
  EXPECT_EQ(client->calls().first(2),
            (QStringList{u"setSubscribed face false"_s, u"setSubscribed face true"_s}));
  EXPECT_TRUE(client->room->remoteParticipants().front().publicationWithSid(u"face"_s)->track);
  client->calls().clear();
  pass(1min);
  EXPECT_EQ(client->calls(), QStringList());
}

TEST_F(Company, TakesTurnsInSharing) {
  const auto sharer = [&] { return container.read(currentScreenSharerProvider); };
  EXPECT_EQ(sharer(), u"ann"_s);
  const auto sharing = container.read(screenSharingProvider);
  await(sharing->setScreenShareEnabled(true, u"window-1"_s));
  EXPECT_TRUE(client->calls().contains(u"openScreen window-1"_s));
  EXPECT_EQ(container.read(screenShareOrderProvider), (QStringList{u"ann"_s, u"me"_s}));
  await(sharing->setScreenShareEnabled(false));
  EXPECT_FALSE(state().isScreenShareEnabled());
  EXPECT_EQ(sharer(), u"ann"_s);
  client->room->mute(u"ann"_s, u"slides"_s);
  EXPECT_EQ(sharer(), std::nullopt);
}

TEST_F(Company, DoesNotGiveWayToSomebodyWhoWaitsToBeLetIn) {
  const auto sharing = container.read(screenSharingProvider);
  await(sharing->setScreenShareEnabled(true, u"a"_s));
  client->room->join(
      {.sid = u"PA_al"_s, .identity = u"al"_s, .metadata = uR"({"waitingRoom": true})"_s});
  client->room->offer(u"al"_s,
                      {.sid = u"plans"_s, .kind = TrackKind::video, .source = Source::screenShare});
  settle();
  EXPECT_TRUE(sharing->isScreenShareActive());
  EXPECT_EQ(container.read(screenShareOrderProvider), (QStringList{u"ann"_s, u"me"_s}));
}

TEST_F(Company, SharesOneThingAtATime) {
  const auto sharing = container.read(screenSharingProvider);
  const auto opening = client->holdNext(u"openScreen"_s);
  auto first = sharing->setScreenShareEnabled(true, u"a"_s);
  await(sharing->setScreenShareEnabled(true, u"b"_s));
  opening.complete();
  await(std::move(first));
  EXPECT_EQ(called(u"openScreen"_s), 1);
  client->failNext(u"publish"_s, u"refused"_s);
  EXPECT_THROW(await(sharing->setScreenShareEnabled(true, u"c"_s)), media::MediaError);
  EXPECT_FALSE(sharing->isScreenShareActive());
  EXPECT_NO_THROW(await(sharing->setScreenShareEnabled(true, u"c"_s)));
}

TEST_F(Company, SharesOnAfterAnOutageOrLearnsThatNobodySeesIt) {
  const auto sharing = container.read(screenSharingProvider);
  await(sharing->setScreenShareEnabled(true, u"a"_s));
  // It comes after the screen, and goes with it.
  await(container.read(localMediaControlProvider)->setCameraEnabled(true));
  const auto returning = client->holdNext(u"publish"_s);
  loseTracks();
  returning.complete();
  deliverEvents();
  EXPECT_TRUE(sharing->isScreenShareActive());
  EXPECT_EQ(called(u"openScreen"_s), 1) << "nobody has to choose again";
  EXPECT_EQ(container.read(screenShareLostProvider).number, 0);

  client->failNext(u"publish"_s, u"track publication timed out"_s);
  loseTracks();
  EXPECT_FALSE(sharing->isScreenShareActive());
  EXPECT_EQ(container.read(screenShareLostProvider).number, 1);
  EXPECT_NO_THROW(await(sharing->setScreenShareEnabled(true, u"a"_s)));
}

TEST_F(Company, SeesWhatTheUserWantsOnceAShareIsBackFromAnOutage) {
  const auto sharing = container.read(screenSharingProvider);
  const auto told = [&] { return container.read(screenShareLostProvider).number; };
  const auto seenAfter = [&](const auto& act) {
    const auto returning = client->holdNext(u"publish"_s);
    loseTracks();
    act();
    returning.complete();
    deliverEvents();
    QStringList seen;
    for (const auto& one : state().localParticipant()->publications)
      seen += std::static_pointer_cast<media::LocalTrack>(one.track)->deviceId();
    return seen;
  };
  await(sharing->setScreenShareEnabled(true, u"a"_s));
  EXPECT_EQ(seenAfter([&] { await(sharing->setScreenShareEnabled(true, u"b"_s)); }),
            QStringList(u"b"_s));
  EXPECT_EQ(seenAfter([&] { await(sharing->setScreenShareEnabled(false)); }), QStringList());
  EXPECT_EQ(told(), 0);
  await(sharing->setScreenShareEnabled(true, u"a"_s));
  EXPECT_EQ(seenAfter([&] { sharing->endAfterAbsence(); }), QStringList());
  EXPECT_EQ(told(), 1);
  EXPECT_EQ(client->capturing(TrackKind::video), 0);
}

TEST_F(Company, GivesWayToWhoeverSharesSinceAnOutage) {
  const auto sharing = container.read(screenSharingProvider);
  await(sharing->setScreenShareEnabled(true, u"a"_s));
  const auto comeBack = [&] {
    pass(10s);
    client->room->regainConnection();
    settle();
  };
  client->room->loseConnection();
  comeBack();
  EXPECT_TRUE(sharing->isScreenShareActive()) << "ann shared before";
  client->room->loseConnection();
  client->room->join({.sid = u"PA_zoe"_s, .identity = u"zoe"_s, .name = u"Zoe"_s});
  client->room->offer(u"zoe"_s,
                      {.sid = u"plans"_s, .kind = TrackKind::video, .source = Source::screenShare});
  comeBack();
  EXPECT_FALSE(sharing->isScreenShareActive());
  EXPECT_TRUE(container.read(screenShareStoppedProvider).what.startsWith(u"Zoe is sharing"_s));
}

TEST_F(Company, LearnsWhoseShareHasTakenThePlace) {
  const auto sharing = container.read(screenSharingProvider);
  const auto share = [&] { await(sharing->setScreenShareEnabled(true, u"a"_s)); };
  const auto told = [&] { return container.read(screenShareStoppedProvider).what; };
  client->room->withdraw(u"ann"_s, u"slides"_s);
  share();
  pass(1min);
  client->room->join({.sid = u"PA_zoe"_s, .identity = u"zoe"_s, .name = u"Zoe"_s});
  client->room->offer(u"zoe"_s,
                      {.sid = u"plans"_s, .kind = TrackKind::video, .source = Source::screenShare});
  EXPECT_TRUE(sharing->isScreenShareActive());
  client->room->muteOwn(Source::screenShare);
  settle();
  EXPECT_TRUE(told().startsWith(u"Zoe is sharing"_s));
  EXPECT_FALSE(client->room->localParticipant().publication(Source::screenShare))
      << "it must not come back when the host unmutes it";

  client->room->withdraw(u"zoe"_s, u"plans"_s);
  share();
  client->room->muteOwn(Source::screenShare);
  settle();
  EXPECT_EQ(told(), u"The host has ended your sharing."_s);
}

TEST(SharedScreens, UseTheBuildsCodec) {
  EXPECT_EQ(screenShareCodec(u" H264 "_s), media::VideoCodec::h264);
  EXPECT_EQ(screenShareCodec({}), std::nullopt);
  LogLines log;
  EXPECT_EQ(screenShareCodec(u"h266"_s), std::nullopt);
  EXPECT_TRUE(log.contain(u"SCREENSHARE_CODEC=\"h266\" is not one of"_s));
}

TEST(Speaking, NeedsSoundThatIsOn) {
  const media::Publication on{.kind = TrackKind::audio},
      off{.kind = TrackKind::audio, .muted = true};
  EXPECT_TRUE(showAsSpeaking({.isSpeaking = true, .publications = {on}}));
  EXPECT_FALSE(showAsSpeaking({.isSpeaking = true, .publications = {off}}));
  EXPECT_FALSE(showAsSpeaking({.isSpeaking = true}));
  EXPECT_FALSE(showAsSpeaking({.publications = {on}}));
  // What is shared has a sound of its own.
  const media::Publication film{.kind = TrackKind::audio, .source = Source::screenShareAudio},
      microphone{.kind = TrackKind::audio, .source = Source::microphone, .muted = true};
  EXPECT_FALSE(showAsSpeaking({.isSpeaking = true, .publications = {film, microphone}}));
}

}  // namespace
