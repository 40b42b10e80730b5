// Opens the desktop's locked store of secrets, which is where the user is asked for its password.
#pragma once

#include <QString>

#include "kit/task.h"

namespace platform {

enum class SecretsFor { reading, writing };

// False when the user closed the question, or when the store does not answer, or has no place for
// new secrets yet. Nothing is asked when nothing is locked, or when there is no such store.
kit::Task<bool> openSecrets(SecretsFor purpose, QString service);

// Whether some of this program's secrets are out of reach. Asks nobody.
kit::Task<bool> areSecretsLocked(QString service);

}  // namespace platform
