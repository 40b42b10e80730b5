/*
 * Shows a dialog through Modals that lasts as long as the returned pointer: the destructor emits
 * over.
 */
#include "ui/widgets/progress_dialog.h"

#include <QUrl>

#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {

std::shared_ptr<ProgressDialog> ProgressDialog::show() {
  std::shared_ptr<ProgressDialog> shown(new ProgressDialog);
  // The shared pointer deletes it, so QML's garbage collector must not.
  QJSEngine::setObjectOwnership(shown.get(), QJSEngine::CppOwnership);
  Modals::instance().show(QUrl(u"qrc:/qt-project.org/imports/Palvora/Widgets/AppProgress.qml"_s),
                          {{u"progress"_s, QVariant::fromValue(shown.get())}}, false);
  return shown;
}

}  // namespace ui
