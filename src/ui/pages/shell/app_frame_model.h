// Keeps the frame in step with the program: language, window, and what runs behind all pages.
#pragma once

#include <QtQml/qqmlregistration.h>
#include <QTimer>
#include <QWindow>

#include "platform/desktop/system_language.h"
#include "text_input_habits.h"
#include "ui/model/page_model.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/unsaved.h"

namespace ui {

class AppFrameModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString appName READ appName CONSTANT)

 public:
  ~AppFrameModel() override;

  QString appName() const;
  Q_INVOKABLE void windowResized(double width);
  // Asks first when typed text would be lost, and closes the window when that is wanted.
  Q_INVOKABLE bool mayClose(QWindow* window);

 protected:
  void start() override;

 private:
  void tellOfRecording();
  void followSecretsQuestion();

  kit::Task<bool> mayLoseText(Unsaved::LostWith end, ModalCause cause);
  kit::Task<> askAndClose(QPointer<QWindow> window);

  QPointer<ModalRequest> question_;
  bool closes_ = false;
  QTimer secretsQuestion_;
  TextInputHabits textInputHabits_;
  std::optional<platform::SystemLanguage> systemLanguage_;
};

}  // namespace ui
