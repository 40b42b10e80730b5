// The rows of forms and settings, tied to a model or to a value.
#include "ui/model/form_choice.h"
#include "ui/model/form_field.h"
#include "ui/widgets/heard.h"
#include "ui/widgets/widgets_window.h"

using namespace Qt::StringLiterals;

namespace {

class FormRows : public Widgets {
 protected:
  FormRows() { imports = "import Palvora.Forms\n"; }

  QObject* row() const { return window->findChild<QObject*>("row"); }
  QString shownText() const {
    return window->activeFocusItem()->property("displayText").toString();
  }
};

}  // namespace

TEST_F(FormRows, AChoiceKeepsItsType) {
  const struct {
    const char* row;
    QVariant before, after;
    std::initializer_list<Qt::Key> keys;
  } cases[] = {{"FormSwitch", true, false, {Qt::Key_Tab, Qt::Key_Space}},
               {"FormRadios", u"b"_s, u"a"_s, {Qt::Key_Tab, Qt::Key_Left}},
               {"FormSelect", 2, 1, {Qt::Key_Tab, Qt::Key_Up}}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.row);
    const QByteArray values = c.before.typeId() == QMetaType::QString ? "['a', 'b']" : "[1, 2]";
    show(QByteArray(c.row) + " { objectName: 'row'; text: 'Row'; width: 500;" +
         (c.before.typeId() == QMetaType::Bool
              ? QByteArray()
              : "options: " + values + ".map(v => ({ value: v, text: String(v) }))") +
         "}");
    ui::FormChoice choice(c.before);
    row()->setProperty("field", QVariant::fromValue(&choice));
    press(c.keys);
    EXPECT_EQ(choice.value(), c.after);
    EXPECT_EQ(choice.value().metaType(), c.before.metaType());
    row()->setProperty("field", QVariant::fromValue<ui::FormChoice*>(nullptr));
  }
}

TEST_F(FormRows, ASelectShowsWhatIsChosen) {
  show(
      "FormSelect { objectName: 'row'; text: 'Row'; width: 500; value: 2; onChosen: v => "
      "window.note(v);"
      "  options: [{ value: 1, text: Texts.commonCancel }, { value: 2, text: Texts.commonSave }] "
      "}");
  press({Qt::Key_Tab, Qt::Key_Up});
  EXPECT_EQ(log(), QStringList("1"));
  EXPECT_EQ(shownText(), "Save") << "the choice was refused";
  l10n::Localization::instance().setChosenLanguage("fr");
  EXPECT_EQ(shownText(), l10n::texts().commonSave());
}

TEST_F(FormRows, ARefusalLeadsToTheTextAlsoFromItsEye) {
  ui::FormField field(nullptr);
  show(
      "Loader { objectName: 'place'; property var field; active: field !== undefined;"
      " sourceComponent: FormTextField { width: 300; password: true; field: parent.field } }");
  window->findChild<QObject*>("place")->setProperty("field", QVariant::fromValue(&field));
  press({Qt::Key_Tab, Qt::Key_Tab});
  EXPECT_FALSE(window->activeFocusItem()->inherits("QQuickTextInput"));
  Q_EMIT field.focusWanted();
  press({Qt::Key_A});
  EXPECT_EQ(field.text(), "a");
  window->findChild<QObject*>("place")->setProperty("active", false);
}

TEST_F(FormRows, ScreenReadersReadACaptionOnce) {
  QAccessible::setActive(true);
  const std::pair<const char*, QStringList> cases[] = {
      {"FormSelect { text: 'a'; value: 1; options: [{ value: 1, text: 'b' }] }", {u"a, b"_s}},
      {"FormSwitch { text: 'a'; note: 'b' }", {u"b"_s, u"a"_s}},
      {"FormRow { text: 'a'; AppButton { text: 'b' } }", {u"a"_s, u"b"_s}}};
  for (const auto& [row, heard] : cases) {
    SCOPED_TRACE(row);
    ASSERT_NO_FATAL_FAILURE(show(row));
    EXPECT_EQ(heardIn(*window), heard);
  }
}
