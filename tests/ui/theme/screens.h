// The QML of all screens, for rules that hold in every one.
#pragma once

#include <QDirIterator>

#include "testing/testing.h"

// By their paths below src/ui.
inline QMap<QString, QString> screens() {
  const QDir folder(QStringLiteral(SCREENS_FOLDER));
  QMap<QString, QString> screens;
  for (QDirIterator it(folder.path(), {QStringLiteral("*.qml")}, QDir::Files,
                       QDirIterator::Subdirectories);
       it.hasNext();) {
    QFile file(it.next());
    if (file.open(QIODevice::ReadOnly))
      screens[folder.relativeFilePath(file.fileName())] = QString::fromUtf8(file.readAll());
  }
  EXPECT_GT(screens.size(), 100);
  return screens;
}
