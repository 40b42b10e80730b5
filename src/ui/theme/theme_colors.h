// The colours of one theme by what they are for.
#pragma once

#include <QColor>

namespace ui {

struct ThemeColors {
  QColor primary;
  QColor primaryInk;  // on `primary`
  QColor primaryHover;
  QColor primarySoft;
  QColor secondary;
  QColor error;
  QColor errorSoft;
  QColor errorText;
  QColor success;
  QColor successSoft;
  QColor warning;
  QColor warningSoft;
  QColor info;    // the buttons of dialogs by what they do
  QColor danger;  // also of everything else that deletes or ends something
  QColor caution;
  QColor cautionInk;
  QColor colorInk;  // text on any other strong colour and on pictures
  QColor shade;     // laid, faintly, over a strong colour that the pointer is on

  QColor page;      // behind everything
  QColor surface;   // cards and dialogs
  QColor popup;     // menus, selects, pickers
  QColor field;     // inputs, chips, quiet buttons
  QColor hover;     // laid over what the pointer is on
  QColor pressed;   // laid over what is held down
  QColor selected;  // behind a chosen row
  QColor selectedInk;
  QColor border;
  QColor borderStrong;  // outlined buttons, checkboxes
  QColor popupBorder;
  QColor switchTrack;  // of a switch that is off
  QColor switchKnob;

  QColor text;
  QColor textSoft;  // second lines, captions
  QColor textHint;  // placeholders, disabled
  QColor shadow;
  QColor popupShadow;
  QColor scrim;  // over the page behind a dialog
  QColor snack;  // toasts and tooltips

  static const ThemeColors& light();
  static const ThemeColors& dark();
};

}  // namespace ui
