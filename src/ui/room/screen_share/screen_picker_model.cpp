#include "screen_picker_model.h"

#include <algorithm>

#include "kit/state/basics.h"
#include "kit/tasks.h"
#include "kit/text.h"
#include "providers/choices/switches.h"
#include "screen_choice.h"
#include "services/media/media_client_provider.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

using media::ScreenSource;

constexpr QSize thumbnailSize(480, 320);

// One row an id, in the first one's place with the later one's picture.
QList<ScreenSource> merged(const std::vector<ScreenSource>& found) {
  QList<ScreenSource> rows;
  for (const ScreenSource& source : found) {
    const auto known = std::ranges::find(rows, source.id, &ScreenSource::id);
    if (known == rows.end())
      rows += source;
    else
      *known = source;
  }
  return rows;
}

}  // namespace

ScreenPickerModel::Sources ScreenPickerModel::makeSources() {
  return {.rows{
      [](const ScreenSource& source) { return QVariant(source.id); },
      {{"sourceId", [](const ScreenSource& source) { return QVariant(source.id); }},
       {"title", [](const ScreenSource& source) { return QVariant(kit::plainLine(source.title)); }},
       {"picture", [](const ScreenSource& source) { return QVariant(source.thumbnail); }}}}};
}

void ScreenPickerModel::start() {
  if (container().read(providers::screenSharePrefsProvider).preferWindowShare)
    shown_ = Kind::window;
  refreshing_ = container().read(kit::clockProvider)->every(3s, [this] {
    if (shownList().loaded) refresh();
  });
  refresh();
}

void ScreenPickerModel::setShowsWindows(bool windows) {
  if (windows == showsWindows()) return;
  shown_ = windows ? Kind::window : Kind::screen;
  if (!shownList().loaded) refresh();
  Q_EMIT changed();
}

void ScreenPickerModel::refresh() {
  list(shown_).failed = false;
  Q_EMIT changed();
  look(shown_).detach();
}

kit::Task<> ScreenPickerModel::look(Kind kind) {
  if (std::exchange(list(kind).looking, true)) co_return;
  const auto open = life();
  const auto client = container().read(services::mediaClientProvider);
  std::optional<std::vector<ScreenSource>> found;
  try {
    found = co_await client->screenSources(kind, thumbnailSize);
  } catch (const std::exception&) {
    kit::logWarning(u"[screenshare] looking for sources failed: "_s + kit::currentErrorText());
  }
  if (!open) co_return;
  list(kind).looking = false;
  if (found)
    take(kind, *found);
  else
    list(kind).failed = !list(kind).loaded;
  Q_EMIT changed();
}

void ScreenPickerModel::take(Kind kind, const std::vector<ScreenSource>& found) {
  const auto isChosen = [this](const ScreenSource& source) { return source.id == chosenId_; };
  Sources& sources = list(kind);
  const bool wasHere = std::ranges::any_of(sources.rows.rows(), isChosen);
  sources.rows.setRows(merged(found));
  sources.loaded = true;
  if (wasHere && std::ranges::none_of(sources.rows.rows(), isChosen)) chosenId_.clear();
}

void ScreenPickerModel::choose(const QString& id) {
  if (std::exchange(chosenId_, id) != id) Q_EMIT changed();
}

// Whoever has gone on to the windows no longer means to show a whole screen. A window that he has
// chosen stays meant, and shows less.
QVariant ScreenPickerModel::answer() const {
  for (const Sources& sources : lists_) {
    if (showsWindows() && &sources != &shownList()) continue;
    std::optional<ScreenSource> chosen;
    QStringList others;
    for (const ScreenSource& source : sources.rows.rows())
      if (source.id == chosenId_)
        chosen = source;
      else
        others += source.id;
    if (chosen) return QVariant::fromValue(ScreenChoice{*chosen, others});
  }
  return {};
}

}  // namespace ui
