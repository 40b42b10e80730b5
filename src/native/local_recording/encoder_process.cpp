/*
 * Starts the child with posix_spawn, feeds it through two non-blocking pipes and passes its
 * diagnostics to the log from a separate thread. start() keeps the parent's pipe ends in the
 * object and lets the child's ends close on return. finish() closes the inputs so that the child
 * sees their end, then collects its exit status and joins the reader; ended_ marks that the
 * process id may no longer be used.
 */
#include "native/local_recording/encoder_process.h"

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include <cerrno>
#include <csignal>

extern char** environ;

namespace native {
namespace {

struct Pipe {
  Descriptor read;
  Descriptor write;
};

// Both ends keep away from the numbers 0 to 3, which the child gets for itself.
bool openPipe(Pipe& pipe, std::string& errorText) {
  int ends[2];
  if (pipe2(ends, O_CLOEXEC) == 0) {
    // Closes the original numbers when the block ends, after the copies at 10 or above are made.
    // An audio end left at 0, say, would be overwritten in spawn() before its turn.
    const Descriptor low[] = {Descriptor(ends[0]), Descriptor(ends[1])};
    pipe.read = Descriptor(fcntl(ends[0], F_DUPFD_CLOEXEC, 10));
    pipe.write = Descriptor(fcntl(ends[1], F_DUPFD_CLOEXEC, 10));
    if (pipe.read.get() >= 0 && pipe.write.get() >= 0) return true;
  }
  errorText = "CreatePipe failed: " + std::to_string(errno);
  return false;
}

// A roomy pipe that never blocks its writer for good.
void prepareInput(const Pipe& pipe) {
  constexpr int bufferSize = 1 << 20;
  fcntl(pipe.write.get(), F_SETPIPE_SZ, bufferSize);
  fcntl(pipe.write.get(), F_SETFL, O_NONBLOCK);
}

int spawn(const std::vector<std::string>& arguments, const Pipe& video, const Pipe& audio,
          const Pipe& diagnostics, pid_t& process) {
  std::vector<char*> argv;
  for (const std::string& argument : arguments) argv.push_back(const_cast<char*>(argument.c_str()));
  argv.push_back(nullptr);

  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  // The child performs these in order before the program starts. dup2 clears close-on-exec, so 0,
  // 2 and 3 survive, and everything from 4 on is closed.
  posix_spawn_file_actions_adddup2(&files, video.read.get(), 0);
  posix_spawn_file_actions_addopen(&files, 1, "/dev/null", O_WRONLY, 0);
  posix_spawn_file_actions_adddup2(&files, diagnostics.write.get(), 2);
  posix_spawn_file_actions_adddup2(&files, audio.read.get(), 3);
  posix_spawn_file_actions_addclosefrom_np(&files, 4);

  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  // A blocked or ignored signal would stay so in the new program, and the calling thread may have
  // SIGPIPE blocked: the child starts with an empty mask and the default action.
  sigset_t none, broken;
  sigemptyset(&none);
  sigemptyset(&broken);
  sigaddset(&broken, SIGPIPE);
  posix_spawnattr_setsigmask(&attributes, &none);
  posix_spawnattr_setsigdefault(&attributes, &broken);
  // 0 puts the child in a new group numbered like itself, which kill() addresses with the negative
  // id.
  posix_spawnattr_setpgroup(&attributes, 0);
  posix_spawnattr_setflags(&attributes,
                           POSIX_SPAWN_SETSIGMASK | POSIX_SPAWN_SETSIGDEF | POSIX_SPAWN_SETPGROUP);

  const int error = posix_spawn(&process, argv[0], &files, &attributes, argv.data(), environ);
  posix_spawnattr_destroy(&attributes);
  posix_spawn_file_actions_destroy(&files);
  return error;
}

// Returns true once every byte is in the pipe. stop is asked only when the pipe is full, again
// after each wait of up to 50 ms; after false, part of the data may have been written.
bool writeAll(int descriptor, const void* data, std::size_t size,
              const EncoderProcess::Stop& stop) {
  constexpr int patienceMs = 50;
  auto from = static_cast<const char*>(data);
  while (size > 0) {
    const ssize_t written = ::write(descriptor, from, size);
    if (written > 0) {
      from += written;
      size -= static_cast<std::size_t>(written);
    } else if (written < 0 && errno == EAGAIN) {
      if (stop()) return false;
      pollfd waiting{descriptor, POLLOUT, 0};
      poll(&waiting, 1, patienceMs);
    } else if (written < 0 && errno != EINTR) {
      // A closed reader ends here with EPIPE; an interrupted write matches no branch and is
      // repeated.
      return false;
    }
  }
  return true;
}

int exitCode(int status) {
  return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

}  // namespace

Descriptor& Descriptor::operator=(Descriptor&& other) noexcept {
  std::swap(number_, other.number_);
  return *this;
}

void Descriptor::close() {
  if (const int number = std::exchange(number_, -1); number >= 0) ::close(number);
}

std::unique_ptr<EncoderProcess> EncoderProcess::start(const std::vector<std::string>& arguments,
                                                      Log log, std::string& errorText) {
  // The child's ends close when these go out of scope. If the parent kept them, a write would not
  // notice that the child is gone, and the reader would never see the end.
  Pipe video, audio, diagnostics;
  for (Pipe* pipe : {&video, &audio, &diagnostics})
    if (!openPipe(*pipe, errorText)) return nullptr;
  prepareInput(video);
  prepareInput(audio);
  pid_t process = -1;
  if (const int error = spawn(arguments, video, audio, diagnostics, process); error != 0) {
    errorText = "CreateProcess failed: " + std::to_string(error);
    return nullptr;
  }
  return std::unique_ptr<EncoderProcess>(
      new EncoderProcess(process, std::move(video.write), std::move(audio.write),
                         std::move(diagnostics.read), std::move(log)));
}

// reader_ is declared last, so its thread starts after diagnostics_ and log_ are ready. The log is
// called from that thread as well as from finish().
EncoderProcess::EncoderProcess(pid_t process, Descriptor video, Descriptor audio,
                               Descriptor diagnostics, Log log)
    : process_(process),
      video_(std::move(video)),
      audio_(std::move(audio)),
      diagnostics_(std::move(diagnostics)),
      log_(std::move(log)),
      reader_([this] { readDiagnostics(); }) {}

EncoderProcess::~EncoderProcess() {
  if (!ended_) {
    kill();
    finish(std::chrono::seconds(1));
  }
}

bool EncoderProcess::writeVideo(const void* data, std::size_t size, const Stop& stop) {
  return writeAll(video_.get(), data, size, stop);
}

bool EncoderProcess::writeAudio(const void* data, std::size_t size, const Stop& stop) {
  return writeAll(audio_.get(), data, size, stop);
}

void EncoderProcess::ignoreBrokenPipes() {
  sigset_t broken;
  sigemptyset(&broken);
  sigaddset(&broken, SIGPIPE);
  pthread_sigmask(SIG_BLOCK, &broken, nullptr);
}

int EncoderProcess::finish(std::chrono::milliseconds limit) {
  constexpr auto pause = std::chrono::milliseconds(5);
  video_.close();
  audio_.close();
  const auto deadline = std::chrono::steady_clock::now() + limit;
  int status = 0;
  pid_t ended = 0;
  while ((ended = waitpid(process_, &status, WNOHANG)) == 0 &&
         std::chrono::steady_clock::now() < deadline)
    std::this_thread::sleep_for(pause);
  if (ended == 0) {
    log_("ffmpeg did not end in time");
    kill();
    ended = waitpid(process_, &status, 0);
  }
  // The id is free for reuse after waitpid, so kill() must not signal it from here on.
  ended_ = true;
  // The reader ends only when no process holds the writing end of the diagnostics any longer, or a
  // read fails.
  reader_.join();
  return ended == process_ ? exitCode(status) : -1;
}

void EncoderProcess::kill() {
  // With its own children: they would keep the diagnostics open.
  if (!ended_) ::kill(-process_, SIGKILL);
}

void EncoderProcess::readDiagnostics() {
  std::string line;
  const auto finishLine = [&] {
    if (!line.empty()) log_("ffmpeg: " + line);
    line.clear();
  };
  char bytes[256];
  while (true) {
    const ssize_t count = ::read(diagnostics_.get(), bytes, sizeof bytes);
    if (count < 0 && errno == EINTR) continue;
    if (count <= 0) break;
    for (ssize_t i = 0; i < count; ++i) {
      if (bytes[i] == '\n')
        finishLine();
      else
        line += bytes[i];
    }
  }
  // The last line may come without a newline.
  finishLine();
}

}  // namespace native
