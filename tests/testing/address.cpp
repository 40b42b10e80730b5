#include "testing/address.h"

#include <QNetworkInterface>
#include <QProcess>

using namespace Qt::StringLiterals;

namespace media_test {
namespace {

bool hasAddress() {
  for (const auto& interface : QNetworkInterface::allInterfaces()) {
    const auto flags = interface.flags();
    if (flags.testFlag(QNetworkInterface::IsUp) && !flags.testFlag(QNetworkInterface::IsLoopBack) &&
        !interface.addressEntries().isEmpty())
      return true;
  }
  return false;
}

}  // namespace

bool ensureAddress() {
  if (hasAddress()) return true;
  const QString make =
      u"ip link add palvora0 type veth peer name palvora1 && ip addr add 198.51.100.1/24 dev "
      u"palvora0"
      " && ip link set palvora0 up && ip link set palvora1 up"_s;
  return QProcess::execute(u"sh"_s, {u"-c"_s, make}) == 0 && hasAddress();
}

}  // namespace media_test
