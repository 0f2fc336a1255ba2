#include "data/base/dataport.h"

#include "core/theworld.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace {

/// The order in which ports are created. Two of them add listeners to the user port in their constructors, and the red dots read all other
/// ports.
PortMember* const order[] = {
    &DataPort::copyLiLianNum,
    &DataPort::user,
    &DataPort::pet,
    &DataPort::reiki,
    &DataPort::wulin,
    &DataPort::equip,
    &DataPort::item,
    &DataPort::teamboss,
    &DataPort::dress,
    &DataPort::ride,
    &DataPort::copy,
    &DataPort::mission,
    &DataPort::missionDrama,
    &DataPort::missionDaily,
    &DataPort::sign,
    &DataPort::achieve,
    &DataPort::note,
    &DataPort::gift,
    &DataPort::mail,
    &DataPort::option,
    &DataPort::vip,
    &DataPort::func,
    &DataPort::goldPointting,
    &DataPort::composite,
    &DataPort::notice,
    &DataPort::tip,
    &DataPort::ladder,
    &DataPort::title,
    &DataPort::titleRecevie,
    &DataPort::raids,
    &DataPort::chat,
    &DataPort::social,
    &DataPort::exchange,
    &DataPort::getWay,
    &DataPort::box,
    &DataPort::chargeCard,
    &DataPort::farm,
    &DataPort::starBox,
    &DataPort::loader,
    &DataPort::equipMaster,
    &DataPort::rune,
    &DataPort::chest,
    &DataPort::guild,
    &DataPort::manito,
    &DataPort::noticeAct,
    &DataPort::maid,
    &DataPort::tower,
    &DataPort::copyAct,
    &DataPort::copySwordsman,
    &DataPort::copyCampaign,
    &DataPort::activity,
    &DataPort::activitySnatch,
    &DataPort::activitySnatchLog,
    &DataPort::activityTreasure,
    &DataPort::activityTreasureLog,
    &DataPort::puzzle,
    &DataPort::port_RewardOrder,
    &DataPort::bugBack,
    &DataPort::planBetting,
    &DataPort::guildFight,
    &DataPort::petStar,
    &DataPort::limitGift,
    &DataPort::ladderCompetitionPort,
    &DataPort::heroContentsPort,
    &DataPort::activityYY,
    &DataPort::artifact,
    &DataPort::charge,
    &DataPort::seven,
    &DataPort::fetter,
    &DataPort::worldBoss,
    &DataPort::violations,
    &DataPort::GM,
    &DataPort::dig,
    &DataPort::rankingCompetitionPort,
    &DataPort::gem,
    &DataPort::copyDig,
    &DataPort::guessGame,
    &DataPort::sciencePerson,
    &DataPort::fightProperty,
    &DataPort::guideStrengthen,
    &DataPort::actionGet,
    &DataPort::gameConfig,
    &DataPort::newRank,
    &DataPort::redMessage,
    &DataPort::redV2,
    &DataPort::num2str,
};

/// Ports whose Destroy is called before a Reset replaces them, so that they release their data at once.
PortMember* const destroyed[] = {
    &DataPort::equip,
    &DataPort::item,
    &DataPort::dress,
    &DataPort::ride,
    &DataPort::equipMaster,
    &DataPort::tower,
    &DataPort::limitGift,
    &DataPort::gem,
    &DataPort::copyDig,
    &DataPort::guessGame,
    &DataPort::sciencePerson,
    &DataPort::fightProperty,
    &DataPort::actionGet,
    &DataPort::gameConfig,
    &DataPort::newRank,
    &DataPort::num2str,
};

std::vector<std::function<void()>>& Forgetters()
{
    static std::vector<std::function<void()>> all;
    return all;
}

/// Resets the data of an account that belong to no port.
void ForgetRecords()
{
    DataPort::BaseInit = nullptr;
    DataPort::teambossShow = nullptr;
    DataPort::firstCharge = nullptr;
    DataPort::isFirstLogin = false;
    DataPort::isFirstLoginImpulse = true;
}

}

/// Creates the ports with the running world and deletes them when it ends, after all scene objects.
class PortsOfWorld {
public:
    explicit PortsOfWorld(World&)
    {
        ForgetRecords();
        DataPort::openServerTime = -1;
        built = true; // set before the first port is created, as the constructors of later ports use the earlier ones
        for (PortMember* member : order)
            member->Replace();
    }
    ~PortsOfWorld()
    {
        for (PortMember* member : order)
            member->Drop();
        ForgetRecords();
        built = false;
    }

    static inline bool built = false;
};

std::string Port::LogName() const { return TypeName(typeid(*this)); }

bool PortMember::MadeBy(Maker make)
{
    if (make_)
        throw std::logic_error("two classes register for one port");
    if (std::ranges::find(order, this) == std::end(order))
        throw std::logic_error("a port has no place in the order of data/base/dataport.cpp");
    make_ = make;
    return true;
}

void PortMember::BuildOnce()
{
    if (!PortsOfWorld::built)
        TheWorld().Get<PortsOfWorld>();
}

/// Replaces the port by a new one, or leaves it empty if no class is registered for it.
void PortMember::Replace()
{
    Drop();
    if (make_)
        Guard(nullptr, "making a port", [&] { port_ = make_(); });
}

/// Removes the port, whose listeners can't reach it from now on.
void PortMember::Drop()
{
    if (!port_)
        return;
    port_->MarkDead();
    // Ending the login can replace a port while one of its own functions runs, so its memory is freed in the next frame.
    if (HasWorld())
        TheWorld().inbox.Put([port = std::move(port_)] { });
    port_ = nullptr;
}

bool DataPort::OfAccount(std::function<void()> forget) { return AtReset(forget) && OnFreshStart(std::move(forget)); }

bool DataPort::AtReset(std::function<void()> work)
{
    Forgetters().push_back(std::move(work));
    return true;
}

void DataPort::Reset()
{
    PortMember::BuildOnce();
    // The red dots are destroyed first, because they listen to records of the old user port.
    for (PortMember* member : { static_cast<PortMember*>(&redMessage), static_cast<PortMember*>(&redV2) }) {
        if (*member)
            Guard(member->port_.Get(), "letting go", [&] { member->port_->Destroy(); });
    }
    ForgetRecords();
    for (PortMember* member : order) {
        if (member->port_ && std::ranges::find(destroyed, member) != std::end(destroyed))
            Guard(member->port_.Get(), "letting go", [&] { member->port_->Destroy(); });
        member->Replace();
    }
    for (const auto& forget : Forgetters())
        Guard(nullptr, "reset", forget);
}
