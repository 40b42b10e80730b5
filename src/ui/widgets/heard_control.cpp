// What screen readers hear of a control. Qt Quick names no password field but reads its text aloud,
// and keeps to itself what is disabled or open. Over Accessible.role it writes its own idea of a
// role: buttons are HeardButtons for that, other controls say it once more in `spokenRole`.
#include <QQuickItem>

#include <private/qaccessiblequickitem_p.h>
#include <private/qquickaccessibleattached_p.h>
#include <private/qquickitem_p.h>

namespace ui {
namespace {

class HeardControl : public QAccessibleQuickItem {
 public:
  using QAccessibleQuickItem::QAccessibleQuickItem;

  QAccessible::Role role() const override {
    // Whatever a popup holds says itself whether it is a dialog, a menu or a message.
    if (item()->inherits("QQuickPopupItem")) return QAccessible::Pane;
    const QVariant spoken = item()->property("spokenRole");
    if (spoken.isValid()) return static_cast<QAccessible::Role>(spoken.toInt());
    const auto* said = QQuickAccessibleAttached::attachedProperties(item());
    auto role = said ? said->role() : QAccessible::NoRole;
    if (role == QAccessible::NoRole) role = QAccessibleQuickItem::role();
    // Nobody is told whether a push button is on.
    const bool isSwitch = role == QAccessible::Button && said && said->state().checkable;
    return isSwitch ? QAccessible::CheckBox : role;
  }

  QAccessible::State state() const override {
    auto state = QAccessibleQuickItem::state();
    state.disabled = !item()->isEnabled();
    if (role() == QAccessible::CheckBox || role() == QAccessible::RadioButton)
      state.checkable = true;
    // Others look pressed while their menu is open.
    if (!state.checkable) state.checked = false;
    if (role() == QAccessible::PageTab) state.selectable = true;
    if (role() == QAccessible::ButtonMenu) {
      const bool open = item()->property("menuOpen").toBool();
      state.hasPopup = state.expandable = true;
      state.expanded = open;
      state.collapsed = !open;
    }
    return state;
  }

  QString text(QAccessible::Text kind) const override {
    const QVariant name = item()->property("spokenName");
    if (kind == QAccessible::Name && name.isValid()) return name.toString();
    const QString text = QAccessibleQuickItem::text(kind);
    return kind == QAccessible::Description && text.isEmpty() ? rowName() : text;
  }

  // As many dots as a password has letters.
  QString text(int start, int end) const override {
    const QString text = QAccessibleQuickItem::text(start, end);
    return QAccessibleQuickItem::state().passwordEdit ? QString(text.size(), u'\u2022') : text;
  }
  // These cut out of the above, where Qt Quick would read the field itself.
  QString textBeforeOffset(int offset, QAccessible::TextBoundaryType boundary, int* start,
                           int* end) const override {
    return QAccessibleTextInterface::textBeforeOffset(offset, boundary, start, end);
  }
  QString textAfterOffset(int offset, QAccessible::TextBoundaryType boundary, int* start,
                          int* end) const override {
    return QAccessibleTextInterface::textAfterOffset(offset, boundary, start, end);
  }
  QString textAtOffset(int offset, QAccessible::TextBoundaryType boundary, int* start,
                       int* end) const override {
    return QAccessibleTextInterface::textAtOffset(offset, boundary, start, end);
  }

  QStringList actionNames() const override {
    auto names = QAccessibleQuickItem::actionNames();
    if (isButton() && !names.contains(pressAction())) names.prepend(pressAction());
    return names;
  }
  // As if it were clicked: a switch is told what is wanted and decides by itself.
  void doAction(const QString& name) override {
    if (!isButton() || (name != pressAction() && name != toggleAction()))
      return QAccessibleQuickItem::doAction(name);
    if (item()->property("checkable").toBool()) {
      QMetaObject::invokeMethod(item(), "toggle");
      QMetaObject::invokeMethod(item(), "toggled");
    }
    QMetaObject::invokeMethod(item(), "clicked");
  }

 private:
  // A button in a row is about that row.
  QString rowName() const {
    for (auto* around = item()->parentItem(); around; around = around->parentItem())
      if (around->inherits("QQuickAbstractButton"))
        return QQuickAccessibleAttached::property(around, "name").toString();
    return {};
  }
  bool isButton() const { return item()->isEnabled() && item()->inherits("QQuickAbstractButton"); }
};

// Asked for each class of an object, the last one first.
QAccessibleInterface* hear(const QString& className, QObject* object) {
  auto* item = className == u"QQuickControl" || className == u"QQuickTextField" ||
                       className == u"QQuickPopupItem"
                   ? qobject_cast<QQuickItem*>(object)
                   : nullptr;
  return item && QQuickItemPrivate::get(item)->isAccessible ? new HeardControl(item) : nullptr;
}

void hearControls() { QAccessible::installFactory(hear); }
Q_COREAPP_STARTUP_FUNCTION(hearControls)

}  // namespace
}  // namespace ui

// Nothing else names this file, so the linker is told to keep it.
extern "C" void palvora_heard_control() {}
