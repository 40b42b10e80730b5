// What screen readers find in a window.
#pragma once

#include <QAccessible>
#include <QQuickItem>
#include <QQuickWindow>

inline QAccessibleInterface* findHeard(QAccessibleInterface* from, const QString& name) {
  if (from->text(QAccessible::Name) == name && from->role() != QAccessible::StaticText) return from;
  for (int i = 0; i < from->childCount(); ++i)
    if (auto* found = findHeard(from->child(i), name)) return found;
  return nullptr;
}

// What has this name; null when there is none.
inline QAccessibleInterface* findHeard(QQuickWindow& window, const QString& name) {
  return findHeard(QAccessible::queryAccessibleInterface(&window), name);
}

inline void listen(QAccessibleInterface* from, QStringList& heard) {
  if (from->state().invisible) return;
  const QString name = from->text(QAccessible::Name);
  const QString more = from->text(QAccessible::Description);
  if (qobject_cast<QQuickItem*>(from->object()) && !(name + more).isEmpty())
    heard += more.isEmpty() ? name : name + u'/' + more;
  for (int i = 0; i < from->childCount(); ++i) listen(from->child(i), heard);
}

// All that is in sight, each with its description after a slash.
inline QStringList heardIn(QQuickWindow& window) {
  QStringList heard;
  listen(QAccessible::queryAccessibleInterface(&window), heard);
  return heard;
}
