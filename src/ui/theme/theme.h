// The application's look as QML sees it, attached to every object: `Theme.surface`, `Theme.spaceL`.
// An item that says `Theme.ofMeeting: true` is part of a meeting, or leads into one: everything in
// it is dark, also the menus, dialogs and tooltips that open from there, and a click on its buttons
// leaves the keyboard where it was. Sizes are logical pixels.
#pragma once

#include <QObject>
#include <QPointer>
#include <QQmlEngine>

#include "ui/theme/theme_colors.h"

namespace ui {

#define THEME_COLOR(name)                                \
  Q_PROPERTY(QColor name READ name NOTIFY changed FINAL) \
 public:                                                 \
  QColor name() const { return colors().name; }

// The same in the light and in the dark.
#define THEME_FIXED(name, value)                   \
  Q_PROPERTY(QColor name READ name CONSTANT FINAL) \
 public:                                           \
  static QColor name() { return QColor::fromRgba(value); }

#define THEME_SIZE(name, value)                 \
  Q_PROPERTY(int name READ name CONSTANT FINAL) \
 public:                                        \
  static constexpr int name() { return value; }

class Theme : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("It is attached to every object")
  QML_ATTACHED(Theme)

  Q_PROPERTY(bool ofMeeting READ isOfMeeting WRITE setOfMeeting RESET inherit NOTIFY changed FINAL)
  // The switch between the wide and the narrow form of every screen; it follows the window.
  Q_PROPERTY(bool wide READ isWide NOTIFY wideChanged FINAL)

  THEME_COLOR(primary)
  THEME_COLOR(primaryInk)
  THEME_COLOR(primaryHover)
  THEME_COLOR(primarySoft)
  THEME_COLOR(secondary)
  THEME_COLOR(errorSoft)
  THEME_COLOR(errorText)
  THEME_COLOR(success)
  THEME_COLOR(successSoft)
  THEME_COLOR(warning)
  THEME_COLOR(warningSoft)
  THEME_COLOR(page)
  THEME_COLOR(surface)
  THEME_COLOR(popup)
  THEME_COLOR(field)
  THEME_COLOR(hover)
  THEME_COLOR(pressed)
  THEME_COLOR(selected)
  THEME_COLOR(selectedInk)
  THEME_COLOR(border)
  THEME_COLOR(borderStrong)
  THEME_COLOR(popupBorder)
  THEME_COLOR(text)
  THEME_COLOR(textSoft)
  THEME_COLOR(textHint)
  THEME_COLOR(shadow)
  THEME_COLOR(popupShadow)
  THEME_COLOR(scrim)
  THEME_COLOR(snack)

  THEME_COLOR(ownMessage)
  THEME_COLOR(directMessage)
  THEME_COLOR(directInk)

  THEME_FIXED(error, 0xFFEF4444)
  THEME_FIXED(switchTrack, 0xFF66686A)  // of a switch that is off
  THEME_FIXED(switchKnob, 0xFFC4C4C4)

  // The buttons of dialogs, by what they do
  THEME_FIXED(info, 0xFF0464EE)
  THEME_FIXED(danger, 0xFFCB254A)  // also of everything else that deletes or ends something
  THEME_FIXED(caution, 0xFFFCB54E)
  THEME_FIXED(cautionInk, 0xFF191919)

  // On strong colours, on pictures and on the dark grounds of a meeting
  THEME_FIXED(colorInk, 0xFFFFFFFF)
  THEME_FIXED(colorInkSoft, 0xB3FFFFFF)   // second lines
  THEME_FIXED(colorInkFaint, 0x99FFFFFF)  // signs that do not ask to be looked at
  THEME_FIXED(colorInkIdle, 0x61FFFFFF)   // what is not chosen
  THEME_FIXED(colorDisc, 0x3DFFFFFF)      // behind initials; grips, strong outlines
  THEME_FIXED(colorLine, 0x1FFFFFFF)      // outlines and quiet grounds
  THEME_FIXED(colorHairline, 0x0FFFFFFF)  // outlines of what stands beside its like
  THEME_FIXED(shade, 0xFF000000)          // laid, faintly, over what the pointer is on

  // Between a picture and what lies on it, from faint to strong
  THEME_FIXED(pictureBlank, 0x1F000000)  // where a picture will be
  THEME_FIXED(pictureDim, 0x8A000000)  // behind names, signs and buttons; over a picture that rests
  THEME_FIXED(pictureText, 0xAD000000)  // behind sentences and coloured signs
  THEME_FIXED(curtain, 0xF2000000)      // over everything else

  // The large tiles of the home page
  THEME_FIXED(tileBlue, 0xFF0B6BE8)
  THEME_FIXED(tileGreen, 0xFF16914F)
  THEME_FIXED(tilePurple, 0xFF7A4BE0)
  THEME_FIXED(tileOrange, 0xFFE8622A)

  // The meeting
  THEME_FIXED(film, 0xFF000000)  // behind films and whole screens
  THEME_FIXED(room, 0xFF0B0F17)
  THEME_FIXED(roomBar, 0xFF000000)
  THEME_FIXED(roomTile, 0xFF1A1A1A)  // also its small signs
  THEME_FIXED(roomTools, 0xFF1C1C1C)
  THEME_FIXED(miniRoom, 0xFF131314)
  THEME_FIXED(miniBar, 0xFF353535)
  THEME_FIXED(attention, 0xFFFDB139)  // raised hands, knocks, pins
  THEME_FIXED(speaking, 0xFF0080FF)
  THEME_FIXED(speakingSign, 0xFF06530C)
  THEME_FIXED(leave, 0xFFE90039)
  THEME_FIXED(endForAll, 0xFFE11A00)
  THEME_FIXED(accept, 0xFF30A46C)
  THEME_FIXED(decline, 0xFFE5484D)
  THEME_FIXED(seen, 0xFF7FD3FF)        // messages that others have read
  THEME_FIXED(directLine, 0xFFEA580C)  // around what only one person gets

  // Type
  Q_PROPERTY(QString fontFamily READ fontFamily CONSTANT FINAL)
  Q_PROPERTY(qreal lineHeight READ lineHeight CONSTANT FINAL)
  THEME_SIZE(tinySize, 11)  // counts in badges
  THEME_SIZE(captionSize, 12)
  THEME_SIZE(smallSize, 13)
  THEME_SIZE(bodySize, 14)
  THEME_SIZE(labelSize, 16)
  THEME_SIZE(titleSize, 18)
  THEME_SIZE(headingSize, 22)
  THEME_SIZE(displaySize, 28)

  // Space between things
  THEME_SIZE(spaceXxs, 2)
  THEME_SIZE(spaceXs, 4)
  THEME_SIZE(spaceSign, 6)  // between a sign and its word
  THEME_SIZE(spaceS, 8)
  THEME_SIZE(spaceM, 12)
  THEME_SIZE(spaceL, 16)
  THEME_SIZE(spaceLl, 20)
  THEME_SIZE(spaceXl, 24)
  THEME_SIZE(spaceXxl, 32)
  THEME_SIZE(spacePage, 40)  // above and below the content of a page

  // The rounding of corners
  THEME_SIZE(radiusS, 4)
  THEME_SIZE(radius, 8)
  THEME_SIZE(radiusCard, 12)
  THEME_SIZE(radiusDialog, 16)
  THEME_SIZE(radiusSheet, 20)
  THEME_SIZE(controlHeight, 44)
  THEME_SIZE(rowHeight, 40)  // menus, selects, rails

  // Movement, in milliseconds
  THEME_SIZE(quick, 100)
  THEME_SIZE(normal, 150)
  THEME_SIZE(slow, 240)

 public:
  explicit Theme(QObject* owner) : QObject(owner) {}
  static Theme* qmlAttachedProperties(QObject* owner) { return new Theme(owner); }

  bool isOfMeeting() const;
  void setOfMeeting(bool ofMeeting);
  void inherit();
  bool isWide() const;
  // The same rule for any other area.
  Q_INVOKABLE static bool isWide(qreal width, qreal height);

  static QString fontFamily();
  static constexpr qreal lineHeight() { return 1.5; }

 Q_SIGNALS:
  void changed();
  void wideChanged();

 private:
  const ThemeColors& colors() const {
    return isOfMeeting() ? ThemeColors::dark() : ThemeColors::light();
  }
  // Looks for the place in the tree when something that is inherited is first asked for: most
  // objects only want to know sizes.
  void settle() const;
  void followOwner();
  void moveBelow(QObject* place);
  void takeOfMeeting(bool ofMeeting);
  void takeWide(bool wide);

  QPointer<Theme> above_;
  bool settled_ = false;
  bool ownOfMeeting_ = false;  // said here, not inherited
  bool ofMeeting_ = false;
  bool wide_ = false;
};

#undef THEME_COLOR
#undef THEME_FIXED
#undef THEME_SIZE

}  // namespace ui
