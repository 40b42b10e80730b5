#include "switch_table.h"

#include "core/errors/error_texts.h"
#include "kit/tasks.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

SwitchTable::SwitchTable(QList<Switch> switches, Message refused)
    : switches_(std::move(switches)),
      refused_(refused),
      rows_(&Row::number, {{"text", &Row::text},
                           {"description", &Row::description},
                           {"barred", &Row::barred},
                           {"value", &Row::on},
                           {"enabled", &Row::enabled},
                           {"busy", &Row::busy}}) {}

void SwitchTable::start() { show(switches_); }

void SwitchTable::languageChanged() { container().invalidate(*state_); }

void SwitchTable::show(QList<Switch> switches) {
  switches_ = std::move(switches);
  wanted_.clear();
  state_.emplace(
      "switches", [table = switches_](const kit::Ref& ref) { return read(table, ref); },
      kit::Keep::whileUsed);
  following_ = container().subscribe(*state_, [this](const auto*, const auto&) { look(); });
  look();
}

SwitchTable::Rows SwitchTable::read(const QList<Switch>& switches, const kit::Ref& ref) {
  Rows rows;
  for (int number = 0; number < switches.size(); ++number) {
    const auto& one = switches[number];
    if (one.offered && !one.offered(ref)) continue;
    const auto barred = one.barred ? one.barred(ref) : std::nullopt;
    rows += Row{.number = number,
                .text = one.text.in(ref),
                .description = one.description.in(ref),
                .barred = barred.value_or(QString()),
                .on = one.isOn(ref),
                .enabled = !barred};
  }
  return rows;
}

void SwitchTable::look() {
  Rows rows = container().read(*state_);
  for (auto& row : rows) {
    const auto wanted = wanted_.find(row.number);
    if (wanted == wanted_.end()) continue;
    row.on = wanted->second;
    row.busy = true;
  }
  rows_.setRows(rows);
  Q_EMIT changed();
}

void SwitchTable::turn(int row, bool on) {
  if (row < 0 || row >= rows_.count()) return;
  const Row one = rows_.rows()[row];
  if (one.enabled && !one.busy && one.on != on)
    kit::spawn(change(one.number, on), u"[settings] turning a switch"_s);
}

kit::Task<> SwitchTable::change(int number, bool on) {
  const auto open = life();
  const auto refused = refused_;
  wanted_[number] = on;
  look();
  const auto change = switches_[number].change;
  QString failure;
  try {
    co_await change(container(), on);
  } catch (...) {
    const auto error = std::current_exception();
    failure = refused ? shown(refused) : core::apiErrorText(l10n::texts(), error);
  }
  // Also to somebody who has left the page: he believes it is changed.
  if (!failure.isEmpty()) showAppToast(failure);
  if (!open) co_return;
  wanted_.erase(number);
  look();
}

}  // namespace ui
