#include "testing/meeting.h"

using namespace Qt::StringLiterals;
using fake_service::FakeSender;

namespace testing_kit {

Meeting::Meeting(std::vector<kit::Override> own) : container(with(std::move(own))) {
  service->answer = [this](const core::HttpRequest& call) { return answer(call); };
}

std::vector<kit::Override> Meeting::with(std::vector<kit::Override> own) const {
  auto all = FakeSender::overrides(service);
  all.push_back(kit::overrideWith(
      kit::clockProvider,
      [clock = clock](kit::Ref) -> std::shared_ptr<kit::Clock> { return clock; }));
  all.push_back(kit::overrideWith(
      services::mediaClientProvider,
      [client = client](kit::Ref) -> std::shared_ptr<media::MediaClient> { return client; }));
  std::ranges::move(own, std::back_inserter(all));
  return all;
}

core::HttpResponse Meeting::answer(const core::HttpRequest& call) const {
  if (!call.path.endsWith(u"/livekit/token")) return FakeSender::json(200, kit::Json::object());
  if (refusal) return *refusal;
  auto facts = token;
  if (!facts.contains("accessToken")) facts["accessToken"] = u"token-"_s + call.path;
  return FakeSender::json(200, facts);
}

// What the program says while it ends reaches no part of a test that is gone.
Meeting::~Meeting() {
  service->answer = [](const core::HttpRequest&) {
    return fake_service::FakeSender::json(200, kit::Json::object());
  };
}

void Meeting::join(const QString& meeting, bool takeover) {
  await(session->connect(meeting, u"Ada"_s, std::nullopt, takeover));
}

void Meeting::receive(int others) const {
  using enum media::TrackSource;
  for (int i = 1; i <= others; ++i) {
    const QString id = QString::number(i);
    client->room->join({.sid = u"PA_"_s + id, .identity = id, .name = u"Person "_s + id});
    client->room->offer(
        id, {.sid = u"mic"_s + id, .kind = media::TrackKind::audio, .source = microphone});
    client->room->offer(id,
                        {.sid = u"cam"_s + id, .kind = media::TrackKind::video, .source = camera});
  }
}

int Meeting::called(const QString& call) const {
  return static_cast<int>(std::ranges::count_if(
      client->calls(), [&](const QString& line) { return line.startsWith(call); }));
}

void Meeting::settle() const {
  // One answer leads to the next question.
  for (int i = 0; i < 20; ++i) deliverEvents();
}

void Meeting::pass(kit::Duration time) const {
  clock->advance(time);
  settle();
}

void Meeting::wait(std::chrono::seconds time) const {
  using std::chrono::seconds;
  for (; time > seconds(0); time -= seconds(1)) pass(seconds(1));
}

}  // namespace testing_kit
