#include "platform/room/hall.h"
#include "platform/room/rooms.h"
#include "platform/world.h"

#include <gtest/gtest.h>

#include <random>

// Members of a room act at random, while their connections fail and are restored. In the end all must know the same.

/// Counts the calls that it receives.
class RoomWitness : public Component {
public:
    void Hear(int32_t number) { heard.push_back(number); }

    std::vector<int32_t> heard;
};
DESCRIBE(RoomWitness)
REMOTE(RoomWitness, Hear, Master, int32_t)

namespace {

constexpr int32_t witnessView = 998, givenView = 999;

/// The state of a connection that has failed without either end noticing it.
struct Silence {
    bool isSilent = false; // nothing is sent any more
    bool isDeaf = false; // messages that were on their way are lost, too
};

/// One end of a connection that can fail while it seems to be open.
class WeakLine : public room::Line {
public:
    WeakLine(std::unique_ptr<Line> line, std::shared_ptr<Silence> silence)
        : line_(std::move(line))
        , silence_(std::move(silence))
    {
    }
    void Send(std::string message) override
    {
        if (!silence_->isSilent)
            line_->Send(std::move(message));
    }
    void SendLatest(int32_t, std::string message) override { Send(std::move(message)); }
    std::optional<std::string> Receive() override { return silence_->isDeaf ? std::nullopt : line_->Receive(); }
    bool IsOpen() const override { return line_->IsOpen(); }
    void Close() override { line_->Close(); }

private:
    std::unique_ptr<Line> line_;
    std::shared_ptr<Silence> silence_;
};

struct Member {
    enum class Doing : uint8_t { Stays, IsSilent, Leaves, Dials, Enters };

    explicit Member(std::string user)
        : user(std::move(user))
    {
        const auto object = world.Create("witness");
        object->Add<RoomView>()->Id(witnessView);
        witness = object->Add<RoomWitness>();
        given = world.Create("given")->Add<RoomView>();
        given->Id(givenView);
    }

    const std::string user;
    World world;
    Rooms& rooms = world.Get<Rooms>();
    Ref<RoomWitness> witness;
    Ref<RoomView> given; // an object that the master gives to others
    Doing doing = Doing::Dials;
    bool hasEntered = false; // whether the member has been in the room before
    int patience = 0; // number of steps until the member notices the failure
    std::shared_ptr<Silence> silence;
    room::Request request;
    int32_t written = 0;
};

/// One sequence of random actions, which is determined by its seed.
class Walk {
public:
    /// With a battle server, members return and still know everything. Without one, they enter anew each time, and some leave for good.
    Walk(unsigned seed, bool hasServer)
        : random_(seed)
        , hasServer_(hasServer)
    {
        for (const char* user : { "1", "2", "3" })
            members_.push_back(std::make_unique<Member>(user));
        members_.push_back(std::make_unique<Member>(hasServer ? std::string(room::BattleServerUser) : "4"));
        for (const auto& member : members_) {
            Dial(*member);
            Rest();
        }
    }

    void Go(int steps)
    {
        for (int step = 0; step < steps; ++step) {
            for (const auto& member : members_) {
                if (member->rooms.IsInRoom())
                    Act(*member);
                Live(*member, false);
            }
            Pass();
        }
        Rest();
        Rest(); // twice, because answers may cause further messages
    }

    void ExpectAgreement() const
    {
        const Rooms& first = members_.front()->rooms;
        for (const auto& member : members_) {
            const Rooms& rooms = member->rooms;
            ASSERT_TRUE(rooms.IsInRoom()) << member->user;
            EXPECT_EQ(Written(rooms.Current()->keys), Written(first.Current()->keys)) << member->user;
            EXPECT_EQ(rooms.Current()->options, first.Current()->options) << member->user;
            EXPECT_EQ(rooms.Current()->master, first.Current()->master) << member->user;
            EXPECT_EQ(member->given->Owner(), members_.front()->given->Owner()) << member->user;
            EXPECT_EQ(rooms.Members().size(), members_.size()) << member->user;
            for (const auto& other : members_) {
                const Ptr<room::Player> seen = rooms.Find(other->rooms.Me()->number);
                ASSERT_TRUE(seen) << member->user << " doesn't know " << other->user;
                EXPECT_EQ(seen->user, other->user);
                EXPECT_FALSE(seen->isAway) << member->user << " misses " << other->user;
                EXPECT_EQ(Written(seen->keys), Written(other->rooms.Me()->keys)) << member->user << " about " << other->user;
            }
            if (hasServer_)
                EXPECT_EQ(member->witness->heard, said_) << member->user;
        }
    }

private:
    using Doing = Member::Doing;

    bool OneIn(int count) { return random_() % unsigned(count) == 0; }
    int32_t UpTo(int32_t most) { return int32_t(random_() % unsigned(most)); }

    static std::map<std::string, int32_t> Written(const room::Keys& keys)
    {
        std::map<std::string, int32_t> written;
        for (const auto& [key, value] : keys) {
            if (!value.IsNothing())
                written[key] = value.As(int32_t(-1));
        }
        return written;
    }

    void Dial(Member& member)
    {
        auto [mine, halls] = room::ShortLine();
        member.silence = std::make_shared<Silence>();
        hall_.Enter(std::make_unique<WeakLine>(std::move(halls), member.silence));
        member.rooms.Connect(std::make_unique<WeakLine>(std::move(mine), member.silence), { member.user });
        member.doing = Doing::Dials;
    }

    /// Runs one frame. Now and then a member or the hall skips it.
    void Pass()
    {
        constexpr double frame = 0.03;
        for (const auto& member : members_) {
            if (!OneIn(4))
                member->world.Frame(frame);
        }
        if (!OneIn(4))
            hall_.Update(now_);
        now_ += frame;
    }

    /// Waits until all members are back in the room.
    void Rest()
    {
        constexpr int most = 600, answers = 20;
        const auto stays = [](const auto& member) { return member->doing == Doing::Stays; };
        for (int step = 0; step < most && !std::ranges::all_of(members_, stays); ++step) {
            for (const auto& member : members_)
                Live(*member, true);
            Pass();
        }
        for (int step = 0; step < answers; ++step)
            Pass();
    }

    /// Does something at random. The master of the room has more choices.
    void Act(Member& member)
    {
        Rooms& rooms = member.rooms;
        if (OneIn(12))
            rooms.SetPlayer({ { fmt::format("own{}", UpTo(3)), ++member.written } });
        if (!rooms.IsMaster())
            return;
        Ptr<room::Player> other = rooms.Members()[size_t(UpTo(int32_t(rooms.Members().size())))];
        if (OneIn(9))
            rooms.SetRoom({ { fmt::format("room{}", UpTo(3)), UpTo(1000) } });
        if (OneIn(40))
            member.given->Give(*other);
        if (OneIn(40)) {
            room::Options options = rooms.Current()->options;
            options.isVisible = OneIn(2);
            rooms.SetOptions(options);
        }
        if (!hasServer_ && OneIn(60))
            rooms.SetMaster(*other);
        if (hasServer_ && OneIn(9))
            rooms.SetPlayer(other, { { fmt::format("own{}", UpTo(5)), UpTo(1000) } });
        if (hasServer_ && OneIn(3)) {
            said_.push_back(int32_t(said_.size()));
            member.witness->object->Find<RoomView>()->Call(To(To::All).Buffered(), "Hear", said_.back());
        }
    }

    /// Lets the connection fail now and then, and connects the member again.
    void Live(Member& member, bool isCalm)
    {
        const bool isServer = member.user == room::BattleServerUser;
        switch (member.doing) {
        case Doing::Stays:
            if (isCalm || isServer || !OneIn(60))
                return;
            if (!hasServer_ && OneIn(3)) {
                member.rooms.Leave(Leaving::ForGood);
                member.doing = Doing::Leaves;
                return;
            }
            *member.silence = { true, OneIn(2) };
            member.patience = UpTo(40);
            member.doing = Doing::IsSilent;
            return;
        case Doing::IsSilent:
            if (!isCalm && --member.patience > 0)
                return;
            if (OneIn(2))
                member.rooms.Disconnect(Leaving::ToComeBack); // otherwise the hall notices the failure only when the member connects again
            return Dial(member);
        case Doing::Leaves:
            if (!member.rooms.IsInRoom())
                member.doing = Doing::Dials;
            return;
        case Doing::Dials:
            if (member.rooms.IsConnected())
                Enter(member);
            return;
        case Doing::Enters:
            if (member.request->isOver)
                member.doing = *member.request ? Doing::Stays : Doing::Dials;
        }
    }

    void Enter(Member& member)
    {
        const room::Options options { .places = 5, .keepsAway = 60'000, .keepsEmpty = 60'000, .forgetsLeavers = false };
        const bool isBack = std::exchange(member.hasEntered, true) && hasServer_;
        member.request = isBack ? member.rooms.Return("arena") : member.rooms.JoinOrCreate("arena", { .options = options });
        member.doing = Doing::Enters;
    }

    std::mt19937 random_;
    const bool hasServer_;
    room::Hall hall_;
    std::vector<std::unique_ptr<Member>> members_;
    std::vector<int32_t> said_; // lasting calls that were sent to all members
    double now_ = 0;
};

void TryWalks(unsigned count, bool hasServer)
{
    std::string failures;
    onFailure = [&](const Failure& failure) { failures += failure.cause + "; "; };
    for (unsigned seed = 1; seed <= count && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(fmt::format("seed {}", seed));
        Walk walk(seed, hasServer);
        walk.Go(600);
        walk.ExpectAgreement();
        EXPECT_EQ(failures, "");
    }
    onFailure = nullptr;
}

}

TEST(RoomWalk, EndsInTheSameBattleForAll) { TryWalks(40, true); }
TEST(RoomWalk, EndsInTheSameWaitingRoomForAll) { TryWalks(40, false); }
