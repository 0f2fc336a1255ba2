#include "core/uservo.h"

#include "core/theworld.h"

static const bool registered = OnFreshStart([] {
    UserVO::openid = UserVO::sessionkey = UserVO::channelid = UserVO::dsessionkey = UserVO::lastzone = UserVO::zoneid = "0";
    UserVO::zoneName = "-";
    UserVO::uid = 0;
    UserVO::roomPass.clear();
    UserVO::skipV.clear();
});
