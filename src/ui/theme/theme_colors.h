// The colours that differ between the themes, by what they are for.
#pragma once

#include <QColor>

namespace ui {

struct ThemeColors {
  QColor primary;
  QColor primaryInk;  // on `primary`
  QColor primaryHover;
  QColor primarySoft;
  QColor secondary;
  QColor errorSoft;
  QColor errorText;
  QColor success;
  QColor successSoft;
  QColor warning;
  QColor warningSoft;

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

  QColor text;
  QColor textSoft;  // second lines, captions
  QColor textHint;  // placeholders, disabled
  QColor shadow;
  QColor popupShadow;
  QColor scrim;  // over the page behind a dialog
  QColor snack;  // toasts and tooltips

  QColor ownMessage;
  QColor directMessage;  // that only one person gets
  QColor directInk;

  static const ThemeColors& light();
  static const ThemeColors& dark();
};

}  // namespace ui
