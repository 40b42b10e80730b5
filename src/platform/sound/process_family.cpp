#include "platform/sound/process_family.h"

#include <unistd.h>

#include <QByteArray>
#include <QFile>

namespace platform {
namespace {

// 0 when there is no such process.
pid_t parentOf(pid_t process) {
  QFile file(QStringLiteral("/proc/%1/stat").arg(process));
  if (!file.open(QIODevice::ReadOnly)) return 0;
  // The name, in brackets, can have anything in it.
  const QByteArray line = file.readAll();
  return line.mid(line.lastIndexOf(')') + 2).split(' ').value(1).toInt();
}

}  // namespace

bool isInOwnFamily(pid_t process) {
  while (process > 1 && process != getpid()) process = parentOf(process);
  return process > 1;
}

}  // namespace platform
