// What it costs to read a list of 1,000 meetings, beside the JSON library's own parse of it.
#include <benchmark/benchmark.h>

#include "data/models/meeting.h"

namespace {

// As the service sends them: most of what can be none is left out.
QByteArray listOfMeetings() {
  data::MeetingResponse meeting;
  const auto start = kit::Instant::utc(2026, 3, 1, 9, 30);
  kit::Json list = kit::Json::array();
  for (int i = 0; i < 1000; ++i) {
    meeting.id = 100000 + i;
    // Counting up from a twelve-digit number keeps the last group at twelve digits, so all the
    // identifiers, and the links made from them below, have the same length.
    meeting.meetingUuid = "b3f1c5a2-7a90-4c55-9d0e-" + QString::number(100000000000 + i);
    meeting.title = "Weekly planning " + QString::number(i);
    meeting.description = "Where we are, what comes next and who needs help";
    meeting.hostUserId = 17;
    meeting.hostUsername = "ana.diaz@example.org";
    meeting.hostFirstName = "Ana";
    meeting.hostLastName = "Diaz";
    // Meeting 0 lasts from 9:30 to 10:30, and each further one begins when the one before it ends.
    meeting.scheduledStartTime = start + std::chrono::hours(i);
    meeting.scheduledEndTime = start + std::chrono::hours(i + 1);
    meeting.createdAt = start;
    meeting.updatedAt = start;
    meeting.meetingLink = "https://example.org/join/" + meeting.meetingUuid;
    list.push_back(meeting.toJson());
  }
  return kit::toJsonBytes(list);
}

// The bytes are made once, outside the timed loop. DoNotOptimize keeps the compiler from dropping
// a parse whose result nobody uses.
void parseOnly(benchmark::State& state) {
  const auto bytes = listOfMeetings();
  for (auto _ : state) benchmark::DoNotOptimize(kit::parseJson(bytes));
  state.SetBytesProcessed(state.iterations() * bytes.size());
}

// Parses the same bytes as parseOnly, so the difference between the two is the cost of filling the
// models.
void parseAndRead(benchmark::State& state) {
  const auto bytes = listOfMeetings();
  for (auto _ : state) {
    // A new list in each round, so that none starts with the entries or the memory of the last.
    QList<data::MeetingResponse> meetings;
    data::readValue("meetings", *kit::parseJson(bytes), meetings);
    benchmark::DoNotOptimize(meetings);
  }
  state.SetBytesProcessed(state.iterations() * bytes.size());
}

BENCHMARK(parseOnly)->Unit(benchmark::kMillisecond);
BENCHMARK(parseAndRead)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
