// The base of the plan pages: knows whether all they need is there.
#pragma once

#include "kit/state/async_provider.h"
#include "ui/model/form_model.h"

namespace ui {

class PlanPageModel : public FormModel {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("every page has its own model")
  // The first load; later ones leave the page as it is.
  Q_PROPERTY(bool loading READ loading NOTIFY changed FINAL)
  Q_PROPERTY(QString failure READ failure NOTIFY changed FINAL)

 public:
  bool loading() const { return !has(Missing::failed) && has(Missing::coming); }
  QString failure() const;
  Q_INVOKABLE void reload();

 protected:
  template <typename T>
  void need(const kit::AsyncProvider<T>& provider) {
    needs_.push_back({[this, provider] {
                        const auto value = container().read(provider);
                        return value.hasData()     ? Missing::nothing
                               : value.isLoading() ? Missing::coming
                                                   : Missing::failed;
                      },
                      [this, provider] { container().invalidate(provider); }});
    follow(provider, [this](const auto&) { arrived(); });
  }
  bool isReady() const { return !has(Missing::coming) && !has(Missing::failed); }
  // Something that is needed has come or changed.
  virtual void arrived() { Q_EMIT changed(); }

 private:
  enum class Missing { nothing, coming, failed };
  struct Need {
    std::function<Missing()> state;
    std::function<void()> reload;
  };
  bool has(Missing state) const {
    return std::ranges::any_of(needs_, [&](const auto& need) { return need.state() == state; });
  }

  std::vector<Need> needs_;
};

}  // namespace ui
