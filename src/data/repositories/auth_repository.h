// Ways to sign in, the profile and the end of a session, at the service and on this device.
#pragma once
