#include "media/capture/desktop_chooser.h"

#include "media/capture/paced_capture.h"
#include "media/capture/pipewire_pictures.h"
#include "media/capture/screen_cast.h"

using namespace Qt::StringLiterals;

namespace media {

bool DesktopChooser::isNeeded() { return qEnvironmentVariableIsSet("WAYLAND_DISPLAY"); }

kit::Task<std::optional<ScreenSource>> DesktopChooser::ask() {
  const auto self = shared_from_this();
  if (!PipeWire::find()) throw MediaError("PipeWire is missing", MediaProblem::notOffered);
  giveUp();
  const auto cast = asking_ = std::make_shared<ScreenCast>();
  const auto source = co_await cast->ask();
  if (asking_ != cast || !source) co_return std::nullopt;
  asking_.reset();
  const auto pictures = std::make_shared<PipeWirePictures>(source->pictures, source->node);
  QObject::connect(cast.get(), &ScreenCast::closed, cast.get(), [weak = std::weak_ptr(pictures)] {
    if (const auto open = weak.lock()) open->end();
  });
  choice_ = {u"desktop:%1"_s.arg(++asked_), cast, pictures};
  co_return ScreenSource{.id = choice_->id};
}

void DesktopChooser::giveUp() {
  if (const auto cast = std::exchange(asking_, nullptr)) cast->end();
  choice_.reset();
}

kit::Task<DesktopChooser::Opened> DesktopChooser::open(ScreenOptions options) {
  if (!choice_ || choice_->id != options.sourceId)
    throw MediaError("this was not chosen", MediaProblem::sourceGone);
  auto choice = std::make_shared<std::optional<Choice>>(std::exchange(choice_, std::nullopt));
  const auto pictures = (*choice)->pictures;
  co_await pictures->arrive();
  // Whoever stops sharing has to be asked again.
  const auto openOnce = [choice]() -> PacedCapture::Grab {
    if (!*choice) throw MediaError("sharing has ended", MediaProblem::sourceGone);
    const auto held = std::make_shared<const Choice>(*std::exchange(*choice, std::nullopt));
    return [held] { return held->pictures->newest(); };
  };
  co_return Opened{std::make_unique<PacedCapture>(options.sourceId, options.frameRate, openOnce),
                   pictures->newest().size()};
}

}  // namespace media
