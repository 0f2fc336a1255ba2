#include "features/social/model/missionresetname.h"
#include "testing/tourwords.h"

/// `open ResetName mission naming`: as a mission does it.
static const tour::Kind missions("mission", [](const std::string&) -> Any { return New<MissionResetName>(); });
