// The screens and windows to choose from, with pictures that stay current.
#pragma once

#include <array>

#include <QtQml/qqmlregistration.h>

#include "kit/clock.h"
#include "media/media_types.h"
#include "ui/model/keyed_list_model.h"
#include "ui/model/page_model.h"

namespace ui {

class ScreenPickerModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QAbstractListModel* screens READ screens CONSTANT FINAL)
  Q_PROPERTY(QAbstractListModel* windows READ windows CONSTANT FINAL)
  // Which of the two is looked at.
  Q_PROPERTY(bool showsWindows READ showsWindows WRITE setShowsWindows NOTIFY changed FINAL)
  // Nothing has come yet.
  Q_PROPERTY(bool loading READ isLoading NOTIFY changed FINAL)
  Q_PROPERTY(bool failed READ hasFailed NOTIFY changed FINAL)

  Q_PROPERTY(QString chosenId READ chosenId WRITE choose NOTIFY changed FINAL)
  // For whoever asked; invalid while nothing is chosen, and among the windows while a screen is.
  Q_PROPERTY(QVariant answer READ answer NOTIFY changed FINAL)

 public:
  QAbstractListModel* screens() { return &lists_[0].rows; }
  QAbstractListModel* windows() { return &lists_[1].rows; }
  bool showsWindows() const { return shown_ == Kind::window; }
  void setShowsWindows(bool windows);
  bool isLoading() const { return !shownList().loaded && !hasFailed(); }
  bool hasFailed() const { return shownList().failed; }

  const QString& chosenId() const { return chosenId_; }
  void choose(const QString& id);
  QVariant answer() const;

  Q_INVOKABLE void refresh();

 protected:
  void start() override;

 private:
  using Kind = media::ScreenSource::Kind;
  struct Sources {
    KeyedListModel<media::ScreenSource> rows;
    bool looking = false;
    bool loaded = false;
    bool failed = false;  // the first look
  };

  static Sources makeSources();
  Sources& list(Kind kind) { return lists_[kind == Kind::window]; }
  const Sources& shownList() const { return lists_[showsWindows()]; }
  kit::Task<> look(Kind kind);
  void take(Kind kind, const std::vector<media::ScreenSource>& found);

  std::array<Sources, 2> lists_{makeSources(), makeSources()};
  Kind shown_ = Kind::screen;
  QString chosenId_;
  kit::Timer refreshing_;
};

}  // namespace ui
