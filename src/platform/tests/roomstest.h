#pragma once

#include "platform/room/hall.h"
#include "platform/room/rooms.h"
#include "platform/world.h"

#include <gtest/gtest.h>

/// A fighter with calls that other members of a room may send. It logs all of them.
class RoomFighter : public Component, public room::StateSource {
public:
    void Push(const glm::vec3& force) { Note(fmt::format("push{}", force.x)); }
    int32_t Hurt(int32_t points) { return Note(fmt::format("hurt{}", points)), life -= points; }
    void Hurt(const std::string& by) { Note("hurt by " + by); }
    void Wave() { Note("wave" + std::to_string(world.Get<Rooms>().Caller()->number)); }
    void Cast(const room::Name& move, std::optional<float> speed) { Note(fmt::format("{}{}", move.text, speed.value_or(-1))); }
    Routine Walk()
    {
        Note("walk");
        co_await NextFrame();
        Note("walked");
    }
    void WriteState(StateWriter& to) override { to << place << uint8_t(7); }
    void ReadState(StateReader& from) override
    {
        from >> place;
        states += from.NextIs<uint8_t>();
    }
    std::string Log() { return std::exchange(log_, ""); }

    glm::vec3 place { 0 };
    int32_t life = 100;
    int32_t states = 0;

private:
    void Note(const std::string& what) { log_ += what + " "; }

    std::string log_;
};
/// Inherits all handlers, and overrides one of them.
class RoomBoss : public RoomFighter { };

/// Logs all events of the room service.
class RoomDiary : public RoomListener {
public:
    void OnServerReached() override { log += "server "; }
    void OnRefused(const std::string&) override { log += "refused "; }
    void OnDisconnected(const std::string&) override { log += "disconnected "; }
    void OnLobbyJoined() override { log += "lobby "; }
    void OnRoomList(const std::vector<room::Listing>& changed) override
    {
        for (const auto& listing : changed)
            log += fmt::format("list:{}{}{} ", listing.name, listing.members, listing.isGone ? "gone" : "");
    }
    void OnRoomCreated() override { log += "created "; }
    void OnRoomJoined() override { log += "joined "; }
    void OnRoomLeft() override { log += "left "; }
    void OnJoinFailed(room::Refusal why) override { log += fmt::format("join{} ", int(why)); }
    void OnJoinAnyFailed(room::Refusal why) override { log += fmt::format("any{} ", int(why)); }
    void OnCreateFailed(room::Refusal why) override { log += fmt::format("create{} ", int(why)); }
    void OnPlayerEntered(const Ptr<room::Player>& player) override { log += fmt::format("+{} ", player->number); }
    void OnPlayerLeft(const Ptr<room::Player>& player) override
    {
        log += fmt::format("-{}{} ", player->number, player->isAway ? "away" : "");
    }
    void OnMasterSwitched(const Ptr<room::Player>& master) override { log += fmt::format("master{} ", master->number); }
    void OnRoomProperties(const room::Keys& changed) override { log += fmt::format("room:{} ", changed.begin()->first); }
    void OnPlayerProperties(const Ptr<room::Player>& player, const room::Keys& changed) override
    {
        log += fmt::format("{}:{} ", player->number, changed.begin()->first);
    }
    void OnOwnershipAsked(const Ref<RoomView>& view, const Ptr<room::Player>& by) override { view->Give(*by); }
    std::string Log() { return std::exchange(log, ""); }

    std::string log;
};

/// The rule of these tests for Hall::isForMatch.
inline bool IsRanked(const room::Lobby& lobby) { return lobby.name == "ranked"; }

/// A hall and the clients that are connected to it. Time passes for all of them together.
class RoomsTest : public testing::Test {
protected:
    /// A client with its own world, a listener, and a fighter whose view has the id 998 for everybody.
    struct Client {
        explicit Client(std::string user = "")
            : user(std::move(user))
        {
            diary = world.Create("diary")->Add<RoomDiary>();
            fighter = Add<RoomBoss>(998);
            rooms.objects.make = [this](const std::string& what, const glm::vec3& position, const glm::quat&) {
                const auto object = world.Create(what, {}, Born::Inactive);
                object->transform->position = position;
                object->Add<RoomView>();
                object->Add<RoomFighter>();
                return object;
            };
            rooms.objects.remove = [](GameObject& object) { object.Destroy(); };
        }
        template <class T>
        Ref<T> Add(int32_t view)
        {
            const auto object = world.Create("fighter");
            object->Add<RoomView>()->Id(view);
            return object->Add<T>();
        }
        RoomView& View() { return *fighter->object->Find<RoomView>(); }

        std::string user;
        World world;
        Rooms& rooms = world.Get<Rooms>();
        Ref<RoomDiary> diary;
        Ref<RoomBoss> fighter;
    };

    RoomsTest()
    {
        onFailure = [this](const Failure& failure) { failures += failure.cause + "; "; };
    }
    ~RoomsTest() override { onFailure = nullptr; }

    void Connect(Client& client)
    {
        auto [mine, halls] = room::ShortLine();
        hall.Enter(std::move(halls));
        client.rooms.Connect(std::move(mine), { client.user });
        clients.push_back(&client);
    }
    /// Connects a manipulated client, whose messages the test writes and reads itself.
    std::unique_ptr<room::Line> ConnectCheat(const std::string& user)
    {
        auto [mine, halls] = room::ShortLine();
        hall.Enter(std::move(halls));
        mine->Send(room::Pack(room::message::Hello { room::RemoteCall::Checksum(), user }));
        return std::move(mine);
    }
    void Join(Client& client, room::Plan plan = {})
    {
        Connect(client);
        Pass();
        client.rooms.JoinOrCreate("arena", plan);
        Pass();
        client.diary->Log();
    }
    /// Lets time pass for the hall and all clients. The default is long enough for an answer and the reaction to it.
    void Pass(double seconds = 0.1)
    {
        for (double end = now + seconds; now < end; now += 0.03) {
            for (Client* client : clients)
                client->world.Frame(0.03);
            hall.Update(now);
        }
    }

    std::string failures;
    room::Hall hall;
    std::vector<Client*> clients;
    double now = 0;
};
