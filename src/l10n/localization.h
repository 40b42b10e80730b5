// Which language the application speaks now. Everything that shows texts follows changed().
#pragma once

#include <QObject>

#include "l10n/app_localizations.h"

namespace l10n {

class Localization : public QObject {
  Q_OBJECT
 public:
  // The one that the whole program shares; it lives on the main thread.
  static Localization& instance();

  AppLocalizations texts() const { return texts_; }
  QString language() const { return texts_.localeName(); }
  Qt::LayoutDirection direction() const;

  // A code of supportedLocales(), or empty to follow the system.
  void setChosenLanguage(const QString& code);
  // In the order the user prefers them; read from the system at start.
  void setSystemLanguages(const QStringList& languages);

 Q_SIGNALS:
  void changed();

 private:
  explicit Localization(const QStringList& systemLanguages);
  void resolve();

  QString chosen_;
  QStringList system_;
  AppLocalizations texts_;
};

// The catalogue in the language spoken now. Do not keep it: the language can change.
inline AppLocalizations texts() { return Localization::instance().texts(); }

// The first of the preferred languages that the catalogue has, else the first supported one.
QString resolveLanguage(const QStringList& preferred);

}  // namespace l10n
