// What screen readers hear. Qt Quick names no password field but reads its text aloud, and keeps to
// itself what is disabled or open, and all texts that are not told to speak. Over Accessible.role
// it writes its own idea of a role: buttons are HeardButtons for that, other controls say it once
// more in `spokenRole`.
#include <QQuickItem>

#include <private/qaccessiblequickitem_p.h>
#include <private/qaccessiblequickview_p.h>
#include <private/qquickaccessibleattached_p.h>
#include <private/qquickitem_p.h>

#include "ui/widgets/layers.h"

namespace ui {
namespace {

// What a menu belongs to, as readers know it: that does not change when it opens, as they keep what
// they were told first. The window's own dialogs belong to nothing in it.
QQuickItem* openerOf(const QQuickItem& item) {
  const auto* const popup = item.inherits("QQuickPopupItem") ? item.parent() : nullptr;
  if (!popup || popup->inherits("QQuickToolTip")) return nullptr;
  QQuickItem* opener = nullptr;
  for (auto* around = popup->parent(); around && !opener; around = around->parent())
    opener = qobject_cast<QQuickItem*>(around);
  if (!opener) opener = popup->property("owner").value<QQuickItem*>();
  while (opener && !QQuickItemPrivate::get(opener)->isAccessible) opener = opener->parentItem();
  return opener;
}

class HeardItem : public QAccessibleQuickItem {
 public:
  using QAccessibleQuickItem::QAccessibleQuickItem;

  QAccessible::Role role() const override {
    // Whatever a popup holds says itself whether it is a dialog, a menu or a message.
    if (item()->inherits("QQuickPopupItem"))
      return QAccessibleQuickItem::role() == QAccessible::ToolTip ? QAccessible::ToolTip
                                                                  : QAccessible::Pane;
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
    // Qt Quick takes a text that is not told to speak for one in sight.
    if (!item()->isVisible()) state.invisible = true;
    if (!viewRect().intersects(rect())) state.offscreen = true;
    state.disabled = !item()->isEnabled();
    if (role() == QAccessible::CheckBox || role() == QAccessible::RadioButton)
      state.checkable = true;
    // Others look pressed while their menu is open.
    if (!state.checkable) state.checked = false;
    if (role() == QAccessible::PageTab) state.selectable = true;
    if (role() == QAccessible::ButtonMenu) {
      // One that fades has given the keyboard back.
      const bool open = item()->property("menuOpen").toBool() && !item()->hasActiveFocus();
      state.hasPopup = state.expandable = true;
      state.expanded = open;
      state.collapsed = !open;
    }
    return state;
  }

  QString text(QAccessible::Text kind) const override {
    const QVariant spoken = item()->property("spokenName");
    if (kind == QAccessible::Name && spoken.isValid()) return spoken.toString();
    const QString said = QAccessibleQuickItem::text(kind);
    if (kind == QAccessible::Name && isPlainText(item())) return shownText(item());
    if (kind == QAccessible::Name && said.isEmpty() && isList()) return pageName();
    if (kind != QAccessible::Description) return said;
    const QString name = text(QAccessible::Name);
    QStringList parts{said == name ? QString() : said, otherTexts(name + u'\n' + said)};
    parts.removeAll(QString());
    return parts.isEmpty() ? rowName() : parts.join(u", ");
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

  // Whoever leaves a menu is still where he was, and does not hear all that is around it again.
  QAccessibleInterface* parent() const override {
    for (auto* around = item(); around; around = around->parentItem()) {
      if (around != item() && QQuickItemPrivate::get(around)->isAccessible)
        return QAccessible::queryAccessibleInterface(around);
      if (auto* const opener = openerOf(*around))
        return QAccessible::queryAccessibleInterface(opener);
    }
    return QAccessibleQuickItem::parent();
  }

  // What is in it to hear: all but the texts that it says itself, and the menus opened from it.
  QList<QQuickItem*> heardItems() const {
    auto heard = childItems();
    heard.removeIf([](const QQuickItem* item) { return openerOf(*item) != nullptr; });
    if (item()->window())
      for (auto* const popup : openPopups(*item()->window())) {
        if (openerOf(*popup) != item()) continue;
        const bool isHeard = QQuickItemPrivate::get(popup)->isAccessible;
        heard += isHeard ? QList{popup} : HeardItem(popup).heardItems();
      }
    const bool speaks = speaksForItsTexts();
    heard.removeIf([&](QQuickItem* item) {
      return isPlainText(item) && (speaks || shownText(item).isEmpty() || isDecoration(item));
    });
    return heard;
  }
  int childCount() const override { return heardItems().size(); }
  QAccessibleInterface* child(int index) const override {
    return QAccessible::queryAccessibleInterface(heardItems().value(index));
  }
  int indexOfChild(const QAccessibleInterface* child) const override {
    // Readers pass over what stands nowhere: see Spoken.current.
    if (!child->object()) return 0;
    return heardItems().indexOf(qobject_cast<QQuickItem*>(child->object()));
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
  // A text without a role of its own.
  static bool isPlainText(QQuickItem* item) {
    const auto* said = QQuickAccessibleAttached::attachedProperties(item);
    return item->inherits("QQuickText") && (!said || said->role() == QAccessible::NoRole);
  }
  static QString shownText(QQuickItem* item) {
    return item->isVisible() ? item->property("text").toString() : QString();
  }
  // Whether it is one thing, and the texts in it are about that. Others only hold what is in them.
  bool speaksForItsTexts() const {
    switch (role()) {
      case QAccessible::NoRole:
      case QAccessible::Client:
      case QAccessible::Dialog:
      case QAccessible::List:
      case QAccessible::PageTabList:
      case QAccessible::Pane:
      case QAccessible::PopupMenu:
      case QAccessible::Table:
        return false;
      default:
        return !text(QAccessible::Name).isEmpty();
    }
  }
  // What is told to be ignored is so with all its texts.
  bool isDecoration(QQuickItem* text) const {
    for (auto* around = text->parentItem(); around && around != item();
         around = around->parentItem())
      if (QQuickAccessibleAttached::attachedProperties(around)) return true;
    return false;
  }
  // What it shows besides its name, such as a state at the end of a row.
  QString otherTexts(const QString& known) const {
    QStringList others;
    if (speaksForItsTexts())
      for (auto* item : childItems())
        if (const QString text = shownText(item);
            isPlainText(item) && !known.contains(text) && !isDecoration(item))
          others += text;
    return others.join(u", ");
  }
  bool isList() const { return role() == QAccessible::List || role() == QAccessible::Table; }
  // A list without a name is what its page or dialog is there for.
  QString pageName() const {
    for (auto* around = item()->parentItem(); around; around = around->parentItem()) {
      const auto* said = QQuickAccessibleAttached::attachedProperties(around);
      if (said && (said->role() == QAccessible::Pane || said->role() == QAccessible::Dialog) &&
          !said->name().isEmpty())
        return said->name();
    }
    return {};
  }
  // A button in a row is about that row.
  QString rowName() const {
    for (auto* around = item()->parentItem(); around; around = around->parentItem())
      if (around->inherits("QQuickAbstractButton"))
        return QQuickAccessibleAttached::property(around, "name").toString();
    return {};
  }
  bool isButton() const { return item()->isEnabled() && item()->inherits("QQuickAbstractButton"); }
};

class HeardWindow : public QAccessibleQuickWindow {
 public:
  using QAccessibleQuickWindow::QAccessibleQuickWindow;

  int childCount() const override { return items().size(); }
  QAccessibleInterface* child(int index) const override {
    return QAccessible::queryAccessibleInterface(items().value(index));
  }
  int indexOfChild(const QAccessibleInterface* child) const override {
    return items().indexOf(qobject_cast<QQuickItem*>(child->object()));
  }

 private:
  QList<QQuickItem*> items() const {
    return HeardItem(static_cast<QQuickWindow*>(object())->contentItem()).heardItems();
  }
};

// Asked for each class of an object, the last one first.
QAccessibleInterface* hear(const QString& className, QObject* object) {
  if (className == u"QQuickWindow") return new HeardWindow(static_cast<QQuickWindow*>(object));
  const bool isItem = className == u"QQuickItem" || className == u"QQuickPopupItem";
  auto* item = isItem ? qobject_cast<QQuickItem*>(object) : nullptr;
  return item && QQuickItemPrivate::get(item)->isAccessible ? new HeardItem(item) : nullptr;
}

void hearItems() { QAccessible::installFactory(hear); }
Q_COREAPP_STARTUP_FUNCTION(hearItems)

}  // namespace
}  // namespace ui

// Nothing else names this file, so the linker is told to keep it.
extern "C" void palvora_heard_control() {}
