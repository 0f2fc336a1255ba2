#include "servers/roomserver.h"

#include "core/constutility.h"
#include "platform/machinetime.h"
#include "platform/quic/pass.h"

namespace server {

RoomServer::RoomServer(Settings settings, room::Hall::Admit admit, Ended ended)
    : settings_(std::move(settings))
    , admit_(std::move(admit))
    , ended_(std::move(ended))
    , identity_(settings_.identity)
{
    Open();
}

void RoomServer::Open()
{
    isEnding_ = false;
    loop_ = std::make_unique<room::Loop>();
    std::promise<void> opened;
    thread_ = std::thread([this, &opened] { Serve(opened); });
    try {
        opened.get_future().get();
    } catch (...) { // another program uses one of the ports
        thread_.join();
        throw;
    }
}

void RoomServer::Serve(std::promise<void>& opened)
{
    // The callback may answer from any thread. This passes its answers on to the server's thread.
    const auto admit = [this, answers = answers_](const room::message::Hello& hello, room::Hall::Answer answer) {
        admit_(hello, [answers, answer = std::move(answer)](const room::Identity& who, const std::string& why) {
            answers->Put([=] { answer(who, why); });
        });
    };
    room::Hall hall(admit);
    hall.waitingRoom = ConstUtility::NETROOMMASTERVIEWID;
    hall_ = &hall;
    Keelhall::MasterServer::MasterServer master(hall, admit, settings_.hostSecret);
    master.passFor = [this](const std::string& user) { return PassFor(user); };
    RoomGuests guests(hall);
    guests_ = &guests;
    std::optional<room::Port> rooms, masters;
    try {
        rooms.emplace(*loop_, identity_, settings_.address, settings_.rooms, [&](auto line) { hall.Enter(std::move(line)); });
        masters.emplace(*loop_, identity_, settings_.address, settings_.master, [&](auto line) { master.Enter(std::move(line)); });
    } catch (...) {
        return opened.set_exception(std::current_exception());
    }
    settings_.rooms = rooms->Number();
    settings_.master = masters->Number();
    opened.set_value(); // the last use of the promise, as `Open` now returns and destroys it
    const auto work = [&] {
        answers_->Run();
        hall.Update(MachineTime());
        guests.Update(MachineTime());
        master.Update(MachineTime());
        NoteBattles(master.Running());
    };
    while (!isEnding_)
        Guard(nullptr, "the room server", [&] { loop_->Run(hall.IsBusy() ? 0 : 0.05, work); });
}

/// Updates the list of running battles, and reports those that have ended.
void RoomServer::NoteBattles(const Keelhall::MasterServer::MasterServer::Battles& running)
{
    std::vector<Battle> over;
    {
        const std::scoped_lock lock(battlesLock_);
        for (const auto& [pass, battle] : battles_)
            if (!running.contains(pass))
                over.push_back(battle);
        std::erase_if(battles_, [&](const auto& battle) { return !running.contains(battle.first); });
        for (const auto& [pass, battle] : running) {
            Battle& known = battles_.try_emplace(pass, battle).first->second;
            known.users.insert(battle.users.begin(), battle.users.end());
        }
    }
    if (ended_)
        std::ranges::for_each(over, ended_);
}

std::string RoomServer::PassFor(const std::string& user) const { return quic::PassFor(identity_, user); }

void RoomServer::Send(json::object call)
{
    answers_->Put([this, call = std::move(call)] { guests_->Send(call); });
    loop_->Wake();
}

void RoomServer::Expel(std::string user)
{
    answers_->Put([this, user = std::move(user)] { hall_->Expel(user); });
    loop_->Wake();
}

bool RoomServer::Serves(const std::string& pass, const std::string& user) const
{
    const std::scoped_lock lock(battlesLock_);
    const auto battle = battles_.find(pass);
    return battle != battles_.end() && battle->second.users.contains(user);
}

std::string RoomServer::BattleOf(const std::string& pass) const
{
    const std::scoped_lock lock(battlesLock_);
    const auto battle = battles_.find(pass);
    return battle == battles_.end() ? "" : battle->second.name;
}

std::string RoomServer::BattleIn(std::string_view room, const std::string& user) const
{
    const std::scoped_lock lock(battlesLock_);
    const auto battle
        = std::ranges::find_if(battles_, [&](const auto& each) { return each.second.room == room && each.second.users.contains(user); });
    return battle == battles_.end() ? "" : battle->second.name;
}

bool RoomServer::GoesOn(std::string_view battle) const
{
    const std::scoped_lock lock(battlesLock_);
    return std::ranges::any_of(battles_, [&](const auto& each) { return each.second.name == battle; });
}

bool RoomServer::AreInBattle(const std::string& user, const std::string& other) const
{
    const std::scoped_lock lock(battlesLock_);
    return std::ranges::any_of(
        battles_, [&](const auto& battle) { return battle.second.users.contains(user) && battle.second.users.contains(other); });
}

void RoomServer::Shut()
{
    isEnding_ = true;
    if (!thread_.joinable())
        return;
    loop_->Wake();
    thread_.join();
}

}
