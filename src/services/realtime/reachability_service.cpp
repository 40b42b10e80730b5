#include "services/realtime/reachability_service.h"

#include "core/network/network_sender.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace services {

ReachabilityService::ReachabilityService(std::shared_ptr<kit::Clock> clock)
    : clock_(clock), network_(std::make_shared<core::NetworkSender>(clock, 3s)) {}

kit::Task<bool> ReachabilityService::isBackendReachable() {
  // Never the same address twice, so that nothing on the way can answer from memory.
  lastProbe_ = std::max(lastProbe_ + 1, clock_->now().millis());
  core::HttpRequest probe{"GET", u"/public/config"_s, {{u"_"_s, QString::number(lastProbe_)}}};
  probe.setHeader(u"Cache-Control"_s, u"no-store, no-cache"_s);
  probe.setHeader(u"Pragma"_s, u"no-cache"_s);
  try {
    const auto answer = co_await network_->send(std::move(probe));
    const auto body = answer.json();
    co_return answer.status == 200 && body && body->is_object() && body->contains("serverTime");
  } catch (const std::exception&) {
    co_return false;
  }
}

const kit::Provider<std::shared_ptr<ReachabilityService>> reachabilityServiceProvider{
    "reachabilityService", [](kit::Ref ref) {
      return std::make_shared<ReachabilityService>(ref.read(kit::clockProvider));
    }};

}  // namespace services
