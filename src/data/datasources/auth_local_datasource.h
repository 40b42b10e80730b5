// The session on this device: both tokens and the signed-in user's record.
#pragma once
