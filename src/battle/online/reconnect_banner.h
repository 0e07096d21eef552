#pragma once

#include "battle/online/reconnect_pause.h"
#include "engine/widget.h"

// Says why the match is paused, or who is missing in it. It lets touches through.
class ReconnectBanner : public Widget {
 public:
  static constexpr double HEIGHT = 44;
  static std::string text(const ConnectionNews&);

  explicit ReconnectBanner(std::function<std::optional<ConnectionNews>()> news) : _news(std::move(news)) {}
  bool is_telling() const { return _news().has_value(); }

 private:
  Part picture() override;
  const std::function<std::optional<ConnectionNews>()> _news;
};
