#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/dots/redmessagev2.h"
#include "data/social/port.h"
#include "data/social/records.h"
#include "data/unlocks/btnfunccelltype.h"

// The conditions under which friends, flowers and titles have a red dot.

using namespace RedMessage;

namespace {

/// Returns whether the server has reported a new request from another player.
bool IsAsked() { return DataPort::redV2->HasServerData(RedNodeType::Social); }

const bool nodes = CheckNode("Node_Social", { h好友, [](auto&) { return IsAsked(); } })
    && CheckNode("Node_SocialAddFriends", { h好友, [](auto&) {
                                               return IsAsked() || !DataPort::social->MakeFriend_Notice.empty()
                                                   || !DataPort::social->InivteGuild_notice.empty();
                                           } });

/// Returns whether the player can claim a prize for a place in the weekly ranking of flowers.
bool HasFlowerPrize()
{
    const auto& social = DataPort::social->uSocial;
    return social && social->rankid >= 1 && !social->isGet;
}

const bool keys = CheckKey("social", { .function = h好友, .isKept = false }, [] { return DataPort::redMessage->IsRed("social/friend"); })
    && CheckKey("social/friend", { h好友 }, IsListed<RedType::FriendApply>)
    && CheckKey("menu/social", { h好友 }, [] { return IsRedBelow("menu/social/") || DataPort::redMessage->Mark("menu/social") == 1; })
    && CheckKey("menu/social/makeFriend", { h好友 }, IsListed<RedType::FriendApply>)
    && CheckKey("menu/social/num", {}, [] { return DataPort::social->GetSocialNoticeNum() > 0; })
    && CheckKey("menu/social/request", { h好友 }, IsListed<RedType::FriendAction>)
    && CheckKey("menu/social/flowerRecord", { h好友 }, [] { return IsRedBelow("menu/social/flowerRecord/"); })
    && CheckKey("menu/social/flowerRecord/page1", { h好友 }, IsListed<RedType::Flower1>)
    && CheckKey("menu/social/flowerRecord/page99", { h好友 }, IsListed<RedType::Flower99>)
    && CheckKey("menu/social/flowerRecord/weekAward", { h好友 }, [] { return IsRedBelow("menu/social/flowerRecord/weekAward/"); })
    && CheckKey("menu/social/flowerRecord/weekAward/get", { h好友 }, HasFlowerPrize);

/// Returns whether there is a new title that the player hasn't seen. Opening the page with the title resets this.
template <const char* Key>
bool IsTitleNew()
{
    return DataPort::redMessage->ReadRedRecord(Key) == 1;
}
constexpr char title[] = "role/property/title", flowerTitle[] = "menu/title/flower";

const bool titles = CheckKey(title, {}, IsTitleNew<title>) && CheckKey(flowerTitle, {}, IsTitleNew<flowerTitle>)
    && CheckKey("menu/title", { .isKept = false }, [] { return IsRedBelow("menu/title"); })
    && CheckKey("menu", { .isKept = false }, [] { return IsRedBelow("menu"); });

}
