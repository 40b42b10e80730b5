// Texts for people that are the same in every language.
#pragma once

#include <chrono>

#include <QString>

namespace kit {

// Cut behind so many characters, as people count them.
QString shortened(const QString& text, int longest);

// Without the marks that turn the direction of writing: they make "exe.pdf" of "fdp.exe", and what
// follows the text would turn with it. Isolates stay when they end within the text. What comes from
// outside is read through this, see json.h.
QString withoutTurns(QString text);

// "٤٨٢" and "४८२" as "482": what keyboards of other languages type, and services do not know.
QString usualDigits(QString text);

// What somebody else wrote, as one line that can do no harm to what stands around it: without line
// ends, and without the marks that turn the direction of writing and make "exe.pdf" of "fdp.exe".
QString plainLine(const QString& text, int longest = 200);

// "2:05", "1:02:05". `zero` is how nothing at all is written: "00:00" gives "02:05".
QString durationText(std::chrono::seconds duration, QStringView zero = u"0:00");

}  // namespace kit
