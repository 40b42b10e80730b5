// What screen readers hear of a control. Qt Quick tells them its own idea of a control's role
// instead of the one in Accessible.role, names no password field, and keeps to itself what is
// disabled or open.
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
    const auto* said = QQuickAccessibleAttached::attachedProperties(item());
    const auto role = said ? said->role() : QAccessible::NoRole;
    return role == QAccessible::NoRole ? QAccessibleQuickItem::role() : role;
  }

  QAccessible::State state() const override {
    auto state = QAccessibleQuickItem::state();
    state.disabled = !item()->isEnabled();
    if (role() == QAccessible::CheckBox || role() == QAccessible::RadioButton)
      state.checkable = true;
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
    return QAccessibleQuickItem::text(kind);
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
  bool isButton() const { return item()->isEnabled() && item()->inherits("QQuickAbstractButton"); }
};

// Asked for each class of an object, the last one first.
QAccessibleInterface* hear(const QString& className, QObject* object) {
  auto* item = className == u"QQuickControl" || className == u"QQuickTextField"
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
