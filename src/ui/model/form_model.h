// The base of a page or dialog that sends something: once, and only when its fields are right. What
// the service refuses stands at the field it speaks of, or else in `error`; in a toast when the
// page has gone meanwhile.
//
//   void ContactFormModel::save() {
//     submit({{&name_, "contactName"}, {&email_, "contactEmail"}}, [this] {
//       return contacts()->addContact(name_.trimmed(), email_.trimmed());
//     });
//   }
//
//   ContactFormModel { id: form; onFinished: dialog.close() }
//   ErrorBanner { text: form.error }
//   FormActions { busy: form.busy; onAccepted: form.save() }
#pragma once

#include <initializer_list>

#include <QtQml/qqmlregistration.h>

#include "kit/tasks.h"
#include "ui/model/form_field.h"
#include "ui/model/page_model.h"
#include "ui/model/sent_forms.h"
#include "ui/widgets/unsaved.h"

namespace ui {

// What somebody has changed in a form.
struct FormDraft {
  // By their fields' places; those that are as they were are none.
  QVariantList texts, choices;
  QVariantList given;  // what the choices began with
};

class FormModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("every form has its own model")
  Q_PROPERTY(bool busy READ busy NOTIFY changed FINAL)
  Q_PROPERTY(QString error READ error NOTIFY changed FINAL)
  // Leaving would lose what somebody has typed or chosen. What is on its way may be refused. The
  // program knows of it by itself; Back and the ends of dialogs ask when their page is told.
  Q_PROPERTY(bool unsaved READ unsaved NOTIFY edited FINAL)
  // It is sent, for a page that stays to say so.
  Q_PROPERTY(bool done READ done NOTIFY changed FINAL)

 public:
  FormModel();
  ~FormModel() override;

  virtual bool busy() const { return busy_; }
  QString error() const;
  bool done() const { return done_; }
  virtual bool unsaved() const;

  void componentComplete() override;

 Q_SIGNALS:
  void edited();
  // It is sent: the page has done its work.
  void finished();

 protected:
  void start() override {}

  // What is typed from here on outlives a session that ends under it: the same person finds it in
  // the next form about the same. Call it when the form is filled.
  void keepDraft(const QString& about = {});

  // A field, and the name under which the service refuses it.
  struct Part {
    Part(FormField* field, const char* name = "") : field(field), name(name) {}
    FormField* field;
    const char* name;
  };

  // Starts `send`, which gives a task, unless one runs already or a field is wrong. `done` takes
  // the task's result when all went well, also when the page has gone meanwhile.
  template <typename Send, typename Done>
  void submit(std::initializer_list<Part> parts, Send send, Done done) {
    if (begin(parts)) run(send(), std::move(done)).detach();
  }
  template <typename Send>
  void submit(std::initializer_list<Part> parts, Send send) {
    submit(parts, std::move(send), [](const auto&...) {});
  }

  // A form that has finished sends nothing more: a key held down would do everything twice. One
  // that stays open says so here.
  void reopen() { done_ = false; }

 private:
  // Those that the form shows as its properties, and its children.
  template <typename Field>
  QList<Field*> fields() const;
  void takeNote();
  FormDraft draft() const;
  void restore(const FormDraft& draft);

  bool begin(std::initializer_list<Part> parts);
  void setBusy(bool busy);
  void end(const std::exception_ptr& error);
  void refuse(const std::exception_ptr& error);

  template <typename T, typename Done>
  kit::Task<> run(kit::Task<T> sending, Done done) {
    const auto open = life();
    const auto answers = container().holder(sentFormsProvider);
    std::exception_ptr error;
    try {
      if constexpr (std::is_void_v<T>) {
        co_await sending;
        done();
      } else {
        const T result = co_await sending;
        done(result);
      }
    } catch (...) {
      error = std::current_exception();
    }
    answers->add(open ? nullptr : error);
    if (open) end(error);
  }

  QList<Part> parts_;
  bool busy_ = false;
  bool done_ = false;
  std::exception_ptr error_;
  // Said against parts of the form that have no field here.
  QStringList refusals_;

  Unsaved reported_;
  QString account_;
  QString draftName_;  // empty: none is kept
};

}  // namespace ui
