#include "l10n/sizes.h"

#include "l10n/localization.h"

using namespace Qt::StringLiterals;

namespace l10n {

QString sizeText(const QString& size) {
  static const struct {
    QString language, byte, kilo, mega, giga;
  } units[] = {{u"ru"_s, u"Б"_s, u"КБ"_s, u"МБ"_s, u"ГБ"_s},
               {u"fr"_s, u"o"_s, u"Ko"_s, u"Mo"_s, u"Go"_s}};
  const QString number = size.section(u' ', 0, 0), unit = size.section(u' ', 1);
  for (const auto& own : units)
    if (own.language == Localization::instance().language())
      return number + u' ' +
             (unit == u"KB"   ? own.kilo
              : unit == u"MB" ? own.mega
              : unit == u"GB" ? own.giga
                              : own.byte);
  return size;
}

}  // namespace l10n
