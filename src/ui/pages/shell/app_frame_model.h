// Keeps the frame in step with the program: language, window, and what runs behind all pages.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "platform/desktop/system_language.h"
#include "text_input_habits.h"
#include "ui/model/page_model.h"

namespace ui {

class AppFrameModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString appName READ appName CONSTANT)

 public:
  QString appName() const;
  Q_INVOKABLE void windowResized(double width);

 protected:
  void start() override;

 private:
  void tellOfRecording();

  TextInputHabits textInputHabits_;
  std::optional<platform::SystemLanguage> systemLanguage_;
};

}  // namespace ui
