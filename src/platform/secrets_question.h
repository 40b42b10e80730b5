// The desktop may ask for the password of its secrets while this program reads or keeps one.
#pragma once

namespace platform {

class SecretsQuestion {
 public:
  SecretsQuestion() { ++open_; }
  ~SecretsQuestion() { --open_; }
  SecretsQuestion(const SecretsQuestion&) = delete;
  SecretsQuestion& operator=(const SecretsQuestion&) = delete;

  // Whoever answers has not turned to another program.
  static bool isPossible() { return open_ > 0; }

 private:
  inline static int open_ = 0;
};

}  // namespace platform
