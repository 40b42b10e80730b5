// Turns links from outside (command line, browser, a second start) into the join pages of their
// meetings, or into the pages that e-mails and portals lead to.
#pragma once

#include <map>

#include "kit/state/basics.h"

namespace providers {

class LinkIntake {
 public:
  explicit LinkIntake(kit::Ref ref) : ref_(std::move(ref)) {}

  // The same link often comes by several ways at once; within three seconds it leads on only once.
  // While the user is told that his session has ended, a link waits for him to read it.
  void handle(const QString& link);
  void goOn();

  // The first argument that is a link the program knows.
  static std::optional<QString> launchLink(const QStringList& arguments);

 private:
  bool wasHandledRecently(const QString& link) const;

  kit::Ref ref_;
  std::map<QString, kit::Duration> handledAt_;
  std::optional<QString> waiting_;
};

extern const kit::Provider<std::shared_ptr<LinkIntake>> linkIntakeProvider;

}  // namespace providers
