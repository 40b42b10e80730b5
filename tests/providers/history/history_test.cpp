#include <QDir>

#include "data/repositories/meeting_repository.h"
#include "platform/folders.h"
#include "providers/account/auth_notifier.h"
#include "providers/history/downloads.h"
#include "providers/history/meeting_files.h"
#include "providers/history/past_sessions.h"
#include "testing/standin.h"
#include "testing/testing.h"

using namespace providers;
using namespace testing_kit;
using namespace Qt::StringLiterals;

namespace {

class History : public testing::Test {
 protected:
  History() {
    await(container.holder(authNotifierProvider)->login(u"demo"_s, u"palvora1"_s));
    const auto past =
        await(container.read(data::meetingRepositoryProvider)->getPreviousSessions(1));
    meeting = past.at(0).meetingUuid;
    for (const QString& file : files()) folder.remove(file);
  }

  template <typename T>
  T loaded(const kit::AsyncProvider<T>& provider) {
    return await(kit::future(container, provider));
  }
  data::Recording recording(const QString& name) {
    for (const auto& session : loaded(pastSessionsProvider(meeting)))
      for (const auto& one : session.recordings)
        if (one.name == name) return one;
    throw std::runtime_error("no such recording");
  }
  void disturb(const data::Recording& recording, kit::Json fault) {
    fault["path"] = u"/meetings/%1/livekit/recording/%2/download"_s.arg(meeting).arg(recording.id);
    service.post(u"/faults"_s, fault);
  }
  QStringList files() { return folder.entryList(QDir::Files | QDir::Hidden, QDir::Name); }
  auto progress() { return container.read(downloadsProvider); }

  Standin service;
  kit::Container container{{kit::overrideWith(services::storageServiceProvider, [](kit::Ref) {
    return services::StorageService::inMemory();
  })}};
  QDir folder{platform::downloadsFolder()};
  QString meeting;
};

TEST_F(History, EverySessionStandsWithWhatItHasLeft) {
  const auto sessions = loaded(pastSessionsProvider(meeting));
  ASSERT_EQ(sessions.size(), 2);
  EXPECT_TRUE(sessions[0].startedAt()->isAfter(*sessions[1].startedAt()));
  EXPECT_EQ(sessions[0].recordings.size(), 3);
  EXPECT_EQ(sessions[1].recordings.size(), 1);
  EXPECT_EQ(sessions[0].attendees(), 4);
  EXPECT_TRUE(sessions[0].hasChat());

  const auto boards = loaded(meetingWhiteboardsProvider(meeting));
  ASSERT_EQ(boardsOf(boards, sessions[0]).size(), 1);
  EXPECT_TRUE(boardsOf(boards, sessions[1]).isEmpty());
  EXPECT_EQ(otherBoards(boards, sessions).size(), 1);

  const data::ParticipantReportArgs all{.meetingUuid = meeting, .unique = true};
  EXPECT_EQ(loaded(participantReportProvider(all)).size(), 4);
}

TEST_F(History, WhoMayNotHaveTheRecordingsStillSeesTheSessions) {
  kit::Json fault{{"path", u"/meetings/%1/livekit/recording"_s.arg(meeting)}};
  for (const int status : {402, 403, 404}) {
    fault["status"] = status;
    service.post(u"/faults"_s, fault);
    const auto sessions = loaded(pastSessionsProvider(meeting));
    ASSERT_EQ(sessions.size(), 2);
    EXPECT_TRUE(sessions[0].recordings.isEmpty()) << status;
  }
  fault["status"] = 500;
  service.post(u"/faults"_s, fault);
  EXPECT_ANY_THROW(loaded(pastSessionsProvider(meeting)));
}

TEST_F(History, AFileHasItsNameWhenItIsWhole) {
  const auto film = recording(u"Retro: part 2"_s);
  EXPECT_EQ(webAddressOf(film, RecordingUse::play), std::nullopt);
  disturb(film, {{"slowMs", 300}});
  auto first = downloadRecording(container, meeting, film);
  auto again = downloadRecording(container, meeting, film);
  EXPECT_TRUE(waitUntil([&] { return progress()[downloadKey(film)].percent() > 0; }));
  EXPECT_EQ(files(), QStringList{u"Retro_ part 2.mp4.part"_s});
  const auto path = await(std::move(first));
  EXPECT_EQ(await(std::move(again)), path);
  EXPECT_EQ(path, folder.filePath(u"Retro_ part 2.mp4"_s));
  EXPECT_EQ(QFileInfo(*path).size(), film.fileSize);
  EXPECT_TRUE(progress().isEmpty());

  const auto board = loaded(meetingWhiteboardsProvider(meeting)).at(1);
  await(downloadBoard(container, meeting, board, BoardFormat::picture));
  await(downloadBoard(container, meeting, board, BoardFormat::data));
  await(downloadRecording(container, meeting, film));
  EXPECT_EQ(files(), (QStringList{u"Ideas _ next quarter.json"_s, u"Ideas _ next quarter.png"_s,
                                  u"Retro_ part 2 (2).mp4"_s, u"Retro_ part 2.mp4"_s}));
}

TEST_F(History, NothingIsLeftOfAFileThatDoesNotCome) {
  const auto film = recording(u"Retro: part 2"_s);
  for (const kit::Json& fault :
       {kit::Json{{"cut", true}}, kit::Json{{"status", 404}}, kit::Json{{"body", ""}},
        kit::Json{{"status", 202}, {"body", "{}"}},
        kit::Json{{"body", "<html>Sign in</html>"}, {"type", "text/html"}}}) {
    disturb(film, fault);
    EXPECT_ANY_THROW(await(downloadRecording(container, meeting, film))) << fault;
    EXPECT_TRUE(files().isEmpty()) << fault;
  }

  const auto begins = [&] {
    disturb(film, {{"slowMs", 60'000}});
    auto download = downloadRecording(container, meeting, film);
    EXPECT_TRUE(waitUntil([&] { return !files().isEmpty(); }));
    return download;
  };
  auto cancelled = begins();
  container.holder(downloadsProvider)->cancel(downloadKey(film));
  EXPECT_TRUE(cancelled.done());
  EXPECT_EQ(await(std::move(cancelled)), std::nullopt);
  EXPECT_TRUE(files().isEmpty());

  auto lost = begins();
  await(container.holder(authNotifierProvider)->logout());
  EXPECT_EQ(await(std::move(lost)), std::nullopt);
  EXPECT_TRUE(files().isEmpty() && progress().isEmpty());
}

TEST(MeetingFiles, AreNamedAfterTheirTitles) {
  const struct {
    const char* title;
    const char* recording;
    const char* board;
  } cases[] = {
      {"Review: now!", "Review_ now_.mp4", "Review_ now_.png"},
      {"talk.MP4", "talk.MP4", "talk.MP4.png"},
      {"   ", "recording-7.mp4", "whiteboard-7.png"},
      {"../../etc", ".._.._etc.mp4", ".._.._etc.png"},
  };
  for (const auto& [title, recording, board] : cases) {
    const auto name = QString::fromUtf8(title);
    EXPECT_EQ(fileNameOf(data::Recording{.id = 7, .name = name}), QString::fromUtf8(recording));
    EXPECT_EQ(fileNameOf({.id = 7, .title = name}, BoardFormat::picture), QString::fromUtf8(board));
  }
}

}  // namespace
