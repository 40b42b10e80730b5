// This user's settings: texts and switches, read once and kept in memory; the JSON file is written
// whole with every change. What cannot be written is logged, holds for this run, and is tried again
// with the next change and at the end.
//
// A setting belongs to the person who uses the program, unless it is declared as the device's (in
// preferences.cpp): with another person come that person's settings.
#pragma once

#include <memory>
#include <optional>

#include <QString>

#include "kit/json.h"

namespace services {

class Preferences {
 public:
  // Without a path they live in memory only.
  explicit Preferences(QString path = QString()) : path_(std::move(path)) {}
  ~Preferences() {
    if (!saved_) save();
  }
  Preferences(const Preferences&) = delete;
  Preferences& operator=(const Preferences&) = delete;

  // Reads the file, if there is one. Throws std::runtime_error when it cannot be read.
  void open();

  std::optional<QString> text(const QString& key);
  std::optional<bool> flag(const QString& key);
  void set(const QString& key, kit::Json value);
  void remove(const QString& key);

  // An account uses the program from now on, or a guest for an empty id, who finds nothing of
  // others. False when it is the one of before, also of an earlier run.
  bool changePerson(const QString& accountId);
  // A guest comes after another one.
  void beginAnew();
  // Whether anybody's settings contain this text.
  bool mention(const QString& text);

 private:
  kit::Json takePersonal();
  void save();

  QString path_;
  bool open_ = false;
  bool saved_ = true;
  kit::Json values_ = kit::Json::object();
};

}  // namespace services
