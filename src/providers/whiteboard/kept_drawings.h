// What was drawn on boards that are on the screen no more, and that the service does not have yet.
// It outlives the program, whose next run goes on with it.
#pragma once

#include <QSet>

#include "kit/state/container.h"
#include "storage/storage_service.h"
#include "whiteboard/op.h"

namespace providers {

class KeptDrawings : public std::enable_shared_from_this<KeptDrawings> {
 public:
  struct Drawing {
    QString meetingId, boardUuid, title;
    QList<whiteboard::WbOp> ops;
  };

  explicit KeptDrawings(kit::Ref ref);
  // Saves what is kept for whoever uses the program, now and whenever that changes.
  void start();

  // Gives the name under which it is kept. The caller sees to it that it is saved.
  QString keep(const Drawing& drawing);
  // Whether it is still to be saved, and belongs to the person who uses the program now.
  bool has(const QString& name) const { return all().contains(name.toStdString()); }
  void forget(const QString& name);
  // Nobody sees to it any more.
  void leave(const QString& name) { inWork_.remove(name); }

 private:
  void resume();
  kit::Task<> resume(QString name, Drawing drawing);
  kit::Json all() const;
  void store(const kit::Json& drawings) const;

  kit::Ref ref_;
  std::shared_ptr<services::StorageService> storage_;
  QSet<QString> inWork_;
};

extern const kit::Provider<std::shared_ptr<KeptDrawings>> keptDrawingsProvider;

}  // namespace providers
