#include "data/equipment/artifactport.h"

#include "data/base/dataport.h"
#include "data/equipment/artifactrecords.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "data/shop/vipport.h"
#include "game/singleton.h"
#include "net/socketcontroller.h"

/// Feeds the artifact once with the player's soul points, and raises its soul level if it has enough of them.
Port_Artifact::SoulStep Port_Artifact::Step(User_artifact& artifact)
{
    User& user = *DataPort::user->data;
    const auto level = SelectFirstBaseSoul(artifact.aid, artifact.slv);
    if (user.soul < 1)
        return SoulStep::NoSoul;
    if (!level || !SelectFirstBaseSoul(artifact.aid, artifact.slv + 1))
        return SoulStep::Highest;
    soulSpent_ = std::min(std::max(1, level->cost), user.soul);
    user.soul -= soulSpent_;
    artifact.soul += soulSpent_;
    if (artifact.soul < level->soul)
        return SoulStep::Fed;
    artifact.soul -= level->soul; // what is left counts towards the next level
    ++artifact.slv;
    selfPro.reset();
    return SoulStep::LevelUp;
}

Port_Artifact::SoulStep Port_Artifact::FeedSoul(const Ptr<User_artifact>& artifact)
{
    const SoulStep step = Step(*artifact);
    if (step == SoulStep::NoSoul || step == SoulStep::Highest)
        return step;
    if (soulFed_.empty() || soulFed_.back().aid != artifact->aid)
        soulFed_.push_back({ artifact->aid, 0 });
    ++soulFed_.back().steps;
    return step;
}

void Port_Artifact::ReportSoul()
{
    if (soulSent_ == 0 && !soulFed_.empty())
        SendSoul();
}

/// Reports the steps of the artifact that was fed first, and the next ones after the server has answered.
void Port_Artifact::SendSoul()
{
    const SoulReport next = soulFed_.front();
    soulSent_ = next.steps;
    const auto answered = [port = Ref<Port_Artifact>(*this)](bool isRefused) {
        if (!port)
            return;
        auto& fed = port->soulFed_;
        const int32_t sent = std::exchange(port->soulSent_, 0);
        if (isRefused) {
            fed.clear();
            SocketController::api("Artifact.init", {}, {});
        } else if (!fed.empty() && (fed.front().steps -= sent) <= 0) {
            fed.erase(fed.begin());
        }
        // The reply has replaced the local numbers, so steps that the server doesn't know yet are applied again.
        for (const SoulReport& later : fed)
            for (int32_t i = 0; i < later.steps; ++i)
                if (const auto artifact = port->GetUserAritfact(later.aid))
                    port->Step(*artifact);
        port->onSoulChanged();
        port->ReportSoul();
    };
    SocketController::api(
        "Artifact.update_soul", { { "aid", next.aid }, { "number", next.steps } },
        [answered](const json::object&) { answered(/*isRefused=*/false); },
        [answered](const json::object&, const std::string&) { answered(/*isRefused=*/true); }, Curtain::Hide);
}

bool Port_Artifact::RecoverSoul()
{
    const auto& user = DataPort::user->data;
    const auto limits = user ? DataPort::vip->SelectFirstBase(user->vip) : nullptr;
    const int32_t interval = DataPort::BaseInit ? DataPort::BaseInit->gainSoulSpeed : 0;
    if (!limits || interval < 1)
        return false;
    const int32_t now = Singleton::Instance()->curServerTime();
    if (user->soul >= limits->soulMax || user->soulTime == 0) {
        user->soulTime = now; // time is counted only while the player has less soul than the maximum
        return false;
    }
    bool hasGrown = false;
    for (; user->soulTime + interval <= now; user->soulTime += interval) {
        hasGrown |= user->soul < limits->soulMax;
        user->soul += user->soul < limits->soulMax ? limits->soulSP : 0;
    }
    if (hasGrown)
        onSoulChanged();
    return hasGrown;
}
