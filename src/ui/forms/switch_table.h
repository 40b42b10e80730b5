// Switches that take effect at once, described by a table. It is most of a page of settings:
//
//   SwitchTable reminders_{{
//       {.text = &Texts::settings_meetingReminders,
//        .isOn = [](const kit::Ref& ref) { return ref.watch(remindersProvider); },
//        .change = [](kit::Container& values, bool on) { return saveReminders(values, on); }},
//       keptSwitch(displayPrefsProvider, &DisplayPrefs::animateEmojis,
//                  &Texts::settings_animateEmojis, &Texts::settings_animateEmojisDesc)}};
//
//   reminders_.startWith(container());      in the model's start()
//   SwitchRows { table: model.reminders }   on the page
//
// A switch shows its new place at once. When its change fails it goes back, and a message says so.
#pragma once

#include <map>

#include "kit/state/async_value.h"
#include "kit/state/notifier.h"
#include "ui/model/form_field.h"
#include "ui/model/keyed_list_model.h"
#include "ui/model/page_model.h"

namespace ui {

struct Switch {
  // What it says: a text of the catalogue, or one that depends on other values.
  class Words {
   public:
    Words() = default;
    Words(Message message) : words_([message](const kit::Ref&) { return shown(message); }) {}
    template <typename Get>
    requires std::is_invocable_r_v<QString, const Get&, const kit::Ref&> Words(Get words)
        : words_(std::move(words)) {}
    QString in(const kit::Ref& ref) const { return words_ ? words_(ref) : QString(); }

   private:
    std::function<QString(const kit::Ref&)> words_;
  };
  // Ends at once, or with the task it gives; a failure of the task is a refusal.
  class Change {
   public:
    template <typename Call>
    requires std::invocable<const Call&, kit::Container&, bool> Change(Call call)
        : run_([call = std::move(call)](kit::Container& values, bool on) -> kit::Task<> {
            return started(call, values, on);
          }) {}
    kit::Task<> operator()(kit::Container& values, bool on) const { return run_(values, on); }

   private:
    template <typename Call>
    static kit::Task<> started(const Call& call, kit::Container& values, bool on) {
      if constexpr (std::is_void_v<std::invoke_result_t<const Call&, kit::Container&, bool>>) {
        call(values, on);
        co_return;
      } else {
        co_await call(values, on);
      }
    }
    std::function<kit::Task<>(kit::Container&, bool)> run_;
  };

  Words text;
  Words description = {};
  std::function<bool(const kit::Ref&)> isOn;
  Change change;
  // Why it cannot be switched now, which may need no words; none when it can.
  std::function<std::optional<QString>(const kit::Ref&)> barred = nullptr;
  std::function<bool(const kit::Ref&)> offered = nullptr;
};

class SwitchTable : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("a model has its tables")
  // Roles: text, description, barred (why), value, enabled, busy.
  Q_PROPERTY(QAbstractListModel* rows READ rows CONSTANT FINAL)

 public:
  // `refused` is said when a change fails; without it, what went wrong.
  explicit SwitchTable(QList<Switch> switches = {}, Message refused = nullptr);

  QAbstractListModel* rows() { return &rows_; }
  // A press that comes late or twice finds done what it wants.
  Q_INVOKABLE void turn(int row, bool on);

 protected:
  void start() override;
  void languageChanged() override;
  bool isStarted() const { return state_.has_value(); }
  // Other switches in the same place.
  void show(QList<Switch> switches);

 private:
  struct Row {
    int number;
    QString text;
    QString description;
    QString barred;
    bool on;
    bool enabled;
    bool busy = false;
    friend bool operator==(const Row&, const Row&) = default;
  };
  using Rows = QList<Row>;

  static Rows read(const QList<Switch>& switches, const kit::Ref& ref);
  void look();
  kit::Task<> change(int number, bool on);

  QList<Switch> switches_;
  Message refused_;
  std::optional<kit::Provider<Rows>> state_;
  kit::Subscription following_;
  // What was chosen and is not in force yet.
  std::map<int, bool> wanted_;
  KeyedListModel<Row> rows_;
};

// A switch for a flag that a holder keeps; the holder has `set(flag, on)`. While the holder's
// values are on their way, it cannot be switched.
template <typename Holder, typename Values>
Switch keptSwitch(const kit::NotifierProvider<Holder>& holder, bool Values::*flag,
                  Switch::Words text, Switch::Words description = {}) {
  constexpr bool arrives = std::same_as<typename Holder::Value, kit::AsyncValue<Values>>;
  const auto isOn = [holder, flag](const kit::Ref& ref) {
    const auto values = ref.watch(holder);
    if constexpr (arrives)
      return values.hasData() && *values.data().*flag;
    else
      return values.*flag;
  };
  const auto barred = [holder](const kit::Ref& ref) -> std::optional<QString> {
    if constexpr (arrives)
      if (!ref.watch(holder).hasData()) return QString();
    return std::nullopt;
  };
  return {.text = std::move(text),
          .description = std::move(description),
          .isOn = isOn,
          .change = [holder, flag](kit::Container& values,
                                   bool on) { return values.holder(holder)->set(flag, on); },
          .barred = barred};
}

}  // namespace ui
