// A menu in the making: the entries as AnchoredMenu shows them, and what each of them does.
#pragma once

#include <functional>
#include <optional>

#include <QVariantList>

namespace ui {

struct MenuLook {
  QString icon;
  bool enabled = true;
  bool barred = false;  // still to press: then it says why nothing happens
  bool highlighted = false;
  std::optional<bool> checked;  // none for what cannot be
  QString note;                 // at the end of the row
};

class MenuList {
 public:
  // With a line above, unless it is the first.
  void section(const QString& heading);
  void line();
  void add(const QString& text, std::function<void()> run, const MenuLook& look = {});

  bool isEmpty() const { return entries_.isEmpty(); }
  const QVariantList& entries() const { return entries_; }
  void run(int value) const;

 private:
  QVariantList entries_;
  std::vector<std::function<void()>> actions_;
};

}  // namespace ui
