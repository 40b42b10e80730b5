#include "menu_list.h"

using namespace Qt::StringLiterals;

namespace ui {

void MenuList::section(const QString& heading) {
  if (!isEmpty()) line();
  entries_ += QVariantMap{{u"section"_s, heading}};
}

void MenuList::line() { entries_ += QVariantMap{{u"separator"_s, true}}; }

void MenuList::add(const QString& text, std::function<void()> run, const MenuLook& look) {
  QVariantMap entry{{u"value"_s, int(actions_.size())},
                    {u"text"_s, text},
                    {u"icon"_s, look.icon},
                    {u"enabled"_s, look.enabled},
                    {u"barred"_s, look.barred},
                    {u"highlighted"_s, look.highlighted},
                    {u"note"_s, look.note}};
  if (look.checked) entry[u"checked"_s] = *look.checked;
  entries_ += entry;
  actions_.push_back(std::move(run));
}

void MenuList::run(int value) const {
  if (value >= 0 && value < int(actions_.size())) actions_[value]();
}

}  // namespace ui
