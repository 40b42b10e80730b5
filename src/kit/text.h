// Texts for people that are the same in every language.
#pragma once

#include <chrono>

#include <QString>

namespace kit {

// Cut behind so many characters, as people count them.
QString shortened(const QString& text, int longest);

// "2:05", "1:02:05". `zero` is how nothing at all is written: "00:00" gives "02:05".
QString durationText(std::chrono::seconds duration, QStringView zero = u"0:00");

}  // namespace kit
