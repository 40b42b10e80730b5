// Marks an error whose text is for the log. Users read that something went wrong.
#pragma once

namespace core {

class Unworded {
 public:
  virtual ~Unworded() = default;
};

}  // namespace core
