// A child process that is fed through two pipes, pictures on its standard input and sound on its
// descriptor 3, and whose diagnostics are read line by line.
#pragma once

#include <sys/types.h>
#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <utility>
#include <vector>

namespace native {

// An owned file descriptor.
class Descriptor {
 public:
  explicit Descriptor(int number = -1) : number_(number) {}
  Descriptor(Descriptor&& other) noexcept : number_(std::exchange(other.number_, -1)) {}
  Descriptor& operator=(Descriptor&& other) noexcept;
  ~Descriptor() { close(); }

  int get() const { return number_; }
  void close();

 private:
  int number_;
};

class EncoderProcess {
 public:
  using Log = std::function<void(const std::string&)>;
  using Stop = std::function<bool()>;  // Asked while a write waits: true gives up.

  // Null with the reason when the program cannot be started.
  static std::unique_ptr<EncoderProcess> start(const std::vector<std::string>& arguments, Log log,
                                               std::string& errorText);
  ~EncoderProcess();

  // False when the process no longer reads, or the write was given up. The calling thread must not
  // be stopped by SIGPIPE: see ignoreBrokenPipes().
  bool writeVideo(const void* data, std::size_t size, const Stop& stop);
  bool writeAudio(const void* data, std::size_t size, const Stop& stop);
  static void ignoreBrokenPipes();

  // Ends the input, waits for the process and gives its exit code (128 and the signal when killed).
  // A process that does not end within the limit is killed.
  int finish(std::chrono::milliseconds limit);
  void kill();

 private:
  EncoderProcess(pid_t process, Descriptor video, Descriptor audio, Descriptor diagnostics,
                 Log log);
  void readDiagnostics();

  const pid_t process_;
  Descriptor video_;
  Descriptor audio_;
  Descriptor diagnostics_;
  const Log log_;
  bool ended_ = false;
  std::thread reader_;
};

}  // namespace native
