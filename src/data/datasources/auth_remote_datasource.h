// The account calls of the service.
#pragma once
