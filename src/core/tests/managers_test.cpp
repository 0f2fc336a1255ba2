#include "core/cloneobject.h"
#include "core/collections.h"
#include "core/delayedactions.h"
#include "core/fixedmirror.h"
#include "core/globaltimer.h"
#include "core/messagebus.h"
#include "core/poolmanage.h"
#include "core/pools.h"
#include "core/scene/customsmb.h"
#include "core/scene/extensions.h"
#include "core/scene/kilnpartextends.h"
#include "core/statemachine.h"
#include "core/timemanager.h"
#include "game/singleton.h"
#include "platform/ui/templates.h"
#include "platform/world.h"

#include <gtest/gtest.h>

using M::Common::DelayActionManager;
using M::Common::TimeManager;

namespace {

/// What the classes below write down when their functions are called.
std::string diary;

class Keeper : public M::BaseISingleton<Keeper> {
public:
    void Init() override { diary += "init "; }
};

class NetKeeper : public M::BaseINetSingleton<NetKeeper> { };
class ArenaKeeper : public NetKeeper {
public:
    bool CheckInstance() override
    {
        const bool isFirst = NetKeeper::CheckInstance();
        if (isFirst)
            SetInstance(*this);
        return isFirst;
    }
};

enum class Phase { Load, Fight, End };
class Referee : public Component { };

template <char Name>
class PhaseOf : public State<Referee> {
public:
    void OnEnter() override { diary += std::string { '+', Name, ' ' }, State::OnEnter(); }
    void OnUpdate() override { diary += std::string { Name, ' ' }, State::OnUpdate(); }
    void OnExit() override { diary += std::string { '-', Name, ' ' }, State::OnExit(); }
};
using LoadPhase = PhaseOf<'L'>;
using FightPhase = PhaseOf<'F'>;

/// Writes down when its animation state is entered, half over, and left.
class Watcher : public M::Common::CustomSMB {
    void Initialize() override { CustomSMB::Initialize(), diary += "in "; }
    void OnStateUpdate() override
    {
        if (doUpdate && StateInfoLength() >= 1 && !std::exchange(isHalf, true))
            diary += "half ";
        CheckNextLoop();
    }
    void OnStateExit() override { diary += "out ", isHalf = false; }
    bool isHalf = false;
};

/// Data of a move. Each fighter gets a copy from a pool and may change it.
struct Kick : M::Pools::PoolClassObjectData<Kick> {
    explicit Kick(int damage)
        : damage(damage)
    {
    }
    Ptr<Kick> CloneThis() const override { return New<Kick>(*this); }
    void Release(const Ptr<Kick>& original) override { damage = original->damage; }
    int damage;
};

class Hearer : public Component {
public:
    void Hear(const Message& message) { diary += message.recipient + *message.data.Value<std::string>() + " "; }
    void Hide() { diary += "hide "; }
};

struct ManagersTest : testing::Test {
    ManagersTest() { diary.clear(); }

    void Pass(double seconds, double frame = 0.1)
    {
        for (double left = seconds; left > 1e-6; left -= frame)
            world.Frame(frame);
    }
    template <class T> Ref<T> Make() { return world.Create("thing")->Add<T>(); }

    World world;
    RunningWorld running { world };
};

}

DESCRIBE(Keeper)
DESCRIBE(NetKeeper)
DESCRIBE(ArenaKeeper)
DESCRIBE(Referee)
DESCRIBE(LoadPhase)
DESCRIBE(FightPhase)
DESCRIBE(Hearer)
DESCRIBE(Watcher)

TEST_F(ManagersTest, OnlyOneManagerLives)
{
    EXPECT_FALSE(Keeper::IsValid());
    const auto first = Make<Keeper>(), second = Make<Keeper>();
    EXPECT_EQ(Keeper::I(), first);
    EXPECT_EQ(diary, "init ");
    world.Frame(0.1);
    EXPECT_FALSE(second);
    first->object->Destroy(When::Now);
    EXPECT_FALSE(Keeper::IsValid());
    EXPECT_EQ(Keeper::CreateInstance(), Keeper::CreateInstance(true));

    const auto arena = Make<ArenaKeeper>();
    EXPECT_EQ(NetKeeper::I(), arena);
    arena->object->Destroy(When::Now);
    EXPECT_FALSE(NetKeeper::IsValid());
}

TEST_F(ManagersTest, StatesAreLeftBeforeOthersAreEntered)
{
    const auto referee = Make<Referee>();
    StateManager<Phase, Referee> phases;
    phases.AddState<LoadPhase>(Phase::Load, *referee);
    phases.AddState<FightPhase>(Phase::Fight, *referee);
    EXPECT_THROW(phases.AddState<FightPhase>(Phase::Fight, *referee), std::invalid_argument);
    phases.Change(Phase::Load);
    phases.Change(Phase::Fight);
    phases.Change(Phase::Fight);
    EXPECT_EQ(diary, "+L -L +F -F +F ");
    EXPECT_EQ(phases.BeforeStateNo(), Phase::Fight);
    phases.Change(Phase::End); // no state was added for this phase
    EXPECT_EQ(diary, "+L -L +F -F +F -F ");
    EXPECT_EQ(phases.CurrentStateNo(), Phase::Fight);
    EXPECT_FALSE(phases.GetState(Phase::Fight)->Enabled());
}

TEST_F(ManagersTest, SmallRoutinesEndWithTheirObject)
{
    using Game::Utils::Extends::KilnpartExtends;
    const auto host = world.Create("host");
    const auto write = [](const char* word) { return [word] { diary += word; }; };
    host->Start(KilnpartExtends::Delay(0.15f, write("late ")));
    host->Start(KilnpartExtends::Delay(0.15f, nullptr));
    host->Start(KilnpartExtends::FrameEnd(write("drawn ")));
    host->Start(KilnpartExtends::LoopFrameBreak([count = 0]() mutable { return diary += "frame ", ++count == 2; }));
    Pass(0.4);
    EXPECT_EQ(diary, "frame drawn late frame ");
    host->Start(KilnpartExtends::Loop(0.05f, 0.1f, [] { return diary += "loop ", false; }));
    Pass(0.2);
    host->Destroy(When::Now);
    Pass(0.2);
    EXPECT_EQ(diary, "frame drawn late frame loop loop ");
}

TEST_F(ManagersTest, MessagesReachThoseWhoAsked)
{
    const auto all = Make<Hearer>(), fog = Make<Hearer>();
    MessageBus::AddListener("m", *all, &Hearer::Hear);
    MessageBus::AddListener("m", *fog, &Hearer::Hear, "fog:");
    MessageBus::SendMessage("m", std::string("a"));
    MessageBus::SendMessage("m", std::string("b"), {}, "fog:");
    MessageBus::SendMessage("m", std::string("c"), {}, "rain:");
    MessageBus::RemoveListener("m", *all, &Hearer::Hear);
    MessageBus::SendMessage("m", std::string("d"));
    EXPECT_EQ(diary, "a fog:b ");
}

TEST_F(ManagersTest, CountdownsGoByRealTimeAndCanBeArmedAnew)
{
    const auto timer = Singleton::Instance()->globalTimer();
    const auto step = [](float left, const std::string& key) { diary += fmt::format("{}{:.0f} ", key, left); };
    EXPECT_FALSE(timer->AddTimer("k", 3, step));
    timer->GetTimer("k")->TimeEndEvent.Add([](TimerClass&) { diary += "end "; });
    timer->GetTimer("k")->TimeAfterEndEvent.Add([timer, step](TimerClass&) { EXPECT_FALSE(timer->AddTimer("k", 9, step)); });
    Pass(1.05);
    EXPECT_TRUE(timer->AddTimer("k", 60, step)); // prolongs the running countdown, which doesn't end it
    world.Frame(30);
    EXPECT_EQ(diary, "k2 k30 ");
    world.Frame(40);
    EXPECT_EQ(diary, "k2 k30 k0 end ");
    Pass(1.05);
    EXPECT_EQ(diary, "k2 k30 k0 end k8 ");
    timer->CancelTimer("k");
    EXPECT_FALSE(timer->GetTimer("k"));
}

TEST_F(ManagersTest, DelayedActionsWaitByTheirOwnClocks)
{
    DelayActionManager& delayed = *DelayActionManager::CreateInstance();
    const auto say = [](const char* word) { return [word] { diary += word; }; };
    const auto hearer = Make<Hearer>();
    delayed.DelayAction(say("now "), 0);
    delayed.DelayAction(say("game1 "), 0.5f);
    delayed.DelayAction(7, say("never "), 0.5f, false);
    delayed.DelayAction(Action<>(*hearer, &Hearer::Hide), 0.5f);
    delayed.DelayAction([&delayed] { diary += "game2 ", delayed.RemoveDelayAction(7, false); }, 0.5f);
    delayed.DelayAction(say("real "), 0.5f, true);
    delayed.DelayAction(say("always "), 0.5f, true, true);
    delayed.RemoveDelayAction(Action<>(*hearer, &Hearer::Hide));
    TimeManager::GamePause(true);
    Pass(1);
    EXPECT_EQ(diary, "now always ");
    TimeManager::GamePause(false);
    Pass(1);
    EXPECT_EQ(diary, "now always game2 game1 real ");
}

TEST_F(ManagersTest, SpeedIsAProductOfFactors)
{
    TimeManager::GameSpeed = 1.5f;
    TimeManager::DialogueGameSpeed = 0.5f;
    TimeManager::UpdateRealTimeScale();
    EXPECT_EQ(world.clock.Scale(), 0.75f);
    TimeManager::GamePause(true);
    EXPECT_FLOAT_EQ(world.clock.Scale(), 0.0000075f);
    TimeManager::ResetGameSpeed();
    EXPECT_EQ(world.clock.Scale(), 1);
}

TEST_F(ManagersTest, ServerClockGoesOnBetweenReplies)
{
    world.Frame(12.7);
    const auto god = Singleton::Instance();
    god->curServerTime(1'700'000'000);
    world.Frame(2.5);
    EXPECT_EQ(god->curServerTime(), 1'700'000'003);
    Make<Singleton>();
    world.Frame(0.1);
    EXPECT_EQ(Singleton::Instance(), god);
}

TEST_F(ManagersTest, PoolsUseObjectsAgain)
{
    if (!templates.Has("TestSpark"))
        templates.LoadText("test pools", "<Object name='TestSpark'/>");
    const auto parent = world.Create("row");
    const auto first = ObjectPoolManager::Spawn("TestSpark", parent, 0.5f);
    Pass(1);
    const auto again = ObjectPoolManager::Spawn("TestSpark");
    EXPECT_EQ(again, first);
    EXPECT_NE(again, ObjectPoolManager::Spawn("TestSpark"));
    ObjectPoolManager::Unspawn(again);

    // is destroyed when its parent is hidden, because its state is unknown then
    const auto hidden = ObjectPoolManager::Spawn("TestSpark", parent, 0.5f);
    parent->Active(false);
    Pass(1);
    EXPECT_FALSE(hidden);
    MessageBus::SendMessage(ConstUtility::MESSAGEAPPLICATIONRESET);
    Pass(0.1);
    EXPECT_TRUE(ObjectPoolManager::Spawn(ObjectPoolManager::CreatePool("TestSpark")));
}

TEST_F(ManagersTest, PoolsKeepToTheirRules)
{
    if (!templates.Has("TestDrop"))
        templates.LoadText("test drops", "<Object name='TestDrop'/>");
    const auto pen = world.Create("pen")->Add<Hatchpen>();
    const auto parked = [&] { return pen->CreateMyTempletPool("TestDrop").inactiveList.size(); };
    pen->CreateMyTempletPool("TestDrop", 9,
        { .preloadFrames = 3,
            .preloadDelay = 1,
            .limitAmount = 2,
            .limitFifo = true,
            .cullDelay = 5,
            .cullAbove = 4,
            .cullMaxPerPass = 3 });
    Pass(0.9);
    EXPECT_EQ(parked(), 0u);
    Pass(1);
    EXPECT_EQ(parked(), 9u);
    const auto first = pen->Spawn("TestDrop"), second = pen->Spawn("TestDrop");
    EXPECT_TRUE(second->Active() && first->Active());
    EXPECT_TRUE(pen->Spawn("TestDrop"));
    EXPECT_FALSE(first->Active()) << "the oldest came back";
    Pass(4);
    EXPECT_EQ(parked(), 4u) << "seven, less three";
}

TEST_F(ManagersTest, ACopyIsUsedAgainWhenItsLastUserIsGone)
{
    Ptr<Kick> kick = New<Kick>(5);
    const std::weak_ptr<Kick> first = kick->Allocate().Weak();
    EXPECT_TRUE(first.expired()) << "nobody gave it back";
    Ptr<Kick> copy = kick->Allocate();
    copy->damage = 9;
    copy->AddReferenceCount(2);
    copy->TryDestroy();
    const Ptr<Kick> other = copy->Allocate();
    EXPECT_NE(other, copy);
    copy->TryDestroy();
    copy->TryDestroy();
    EXPECT_EQ(kick->Allocate(), copy);
    EXPECT_EQ(copy->damage, 5);
    EXPECT_NE(kick->Allocate(), copy) << "two fighters would share it";
    copy->TryDestroy();
    other->TryDestroy();
    const std::weak_ptr<Kick> parked = std::exchange(copy, nullptr).Weak();
    EXPECT_FALSE(parked.expired());
    kick = nullptr;
    EXPECT_TRUE(parked.expired()) << "the pool ends with the original";
}

TEST_F(ManagersTest, ABattlesPoolsEndTogether)
{
    if (!templates.Has("TestFighter"))
        templates.LoadText("test fighters", "<Object name='TestFighter'/>");
    EXPECT_FALSE(Hatchpen::Find("SpawnEnemy"));
    world.Create("SpawnEnemy")->Add<Hatchpen>();
    const auto pen = Hatchpen::Find("SpawnEnemy");
    const auto made = pen->CreateMyTempletPool("TestFighter", 1).inactiveList.front();
    const auto first = pen->Spawn("TestFighter", { 1, 2, 3 }), second = pen->Spawn("TestFighter");
    EXPECT_EQ(first, made);
    EXPECT_EQ(first->transform->WorldPosition(), glm::vec3(1, 2, 3));
    EXPECT_TRUE(pen->Despawn(first));
    EXPECT_FALSE(pen->Despawn(first)); // is in the pool already; two fighters would get the same object if it were there twice
    EXPECT_EQ(pen->Spawn("TestFighter"), first);
    pen->object->Destroy();
    Pass(0.1);
    EXPECT_FALSE(first || second);
    world.Create("AI_Pool")->Add<Hatchpen>()->Spawn("TestFighter"); // is destroyed together with the world
}

TEST_F(ManagersTest, AStatesCompanionKnowsItsVisits)
{
    if (!motion::animators.Has("TestVisits"))
        text::Read("animator TestVisits\n  state Idle 1 loop\n  state Hit 2\n  state Run 2 loop\n", "visits.anim");
    const auto watcher = Make<Watcher>();
    const auto animator = watcher->object->Add<motion::Animator>();
    animator->Controller("TestVisits");
    watcher->stateName = "Hit";
    const auto after = [&](double seconds) {
        Pass(seconds);
        return std::exchange(diary, "");
    };
    EXPECT_EQ(after(0.5), "");
    animator->Play("Hit");
    EXPECT_EQ(after(3), "in half ");
    animator->Fade("Hit", 0.5f);
    EXPECT_EQ(after(0.3), "out ");
    EXPECT_EQ(after(0.5), "in ");
    animator->speed = 0;
    EXPECT_EQ(after(1), "");
    animator->speed = 1;
    EXPECT_EQ(after(0.5), "half ");
    watcher->object->Active(false);
    watcher->object->Active(true);
    EXPECT_EQ(after(0.5), "out ");

    watcher->stateName = "Run";
    watcher->loopData = true;
    animator->Play("Run");
    EXPECT_EQ(after(5), "in half in in "); // with `loopData`, the state begins anew with each loop of its clip
}

namespace {

struct Coffer {
    int32_t gold = 0;
};
struct Strongbox {
    std::vector<Ptr<Coffer>> coffers;
};

}
DESCRIBE(Coffer, gold)
DESCRIBE(Strongbox, coffers)

TEST(Collections, ACloneSharesNothing)
{
    const auto box = New<Strongbox>(Strongbox { { New<Coffer>(Coffer { 5 }) } }), copy = CloneObject::Clone(box);
    copy->coffers.at(0)->gold = 9;
    EXPECT_EQ(box->coffers.at(0)->gold, 5);
    EXPECT_FALSE(CloneObject::Clone(Ptr<Strongbox>()));
}

TEST(Collections, ADictionaryComesBackAsItWasWritten)
{
    using Prices = Qorv::Util::Collections::SerializableDictionary<int32_t, std::string>;
    const auto prices = New<Prices>();
    const ReadOnlyDictionary<int32_t, std::string> shown = prices;
    for (const int32_t key : { 5, 1, 3 })
        prices->Add(key, std::to_string(key * 10));
    EXPECT_THROW(prices->Add(3, ""), std::invalid_argument);
    EXPECT_EQ(json::serialize(ToJson(*shown)), R"({"keys":[1,3,5],"values":["10","30","50"]})");
    Prices read;
    FromJson(read, ToJson(*shown));
    EXPECT_THROW(FromJson(read, json::parse(R"({"keys":[1,2],"values":["a"]})")), std::invalid_argument);
    EXPECT_EQ(read.At(5), "50"); // the wrong data above hasn't changed anything
}

TEST_F(ManagersTest, MirroredPicturesTurnTheOtherWay)
{
    const auto parent = world.Create("parent"), picture = world.Create("picture", parent);
    parent->transform->rotation = TransformExtensions::TransformRotateVector2D(*parent, 50);
    const auto degrees
        = [&] { return std::round(glm::degrees(glm::roll(TransformExtensions::TransformRotateVector2D(*picture, glm::vec3(0, 0, 30))))); };
    EXPECT_EQ(degrees(), 80);
    parent->transform->scale.x = -1;
    EXPECT_EQ(degrees(), 20);
    picture->transform->scale.y = -2; // mirrored by its parent and by itself, which cancel each other out
    EXPECT_EQ(degrees(), 80);
}

TEST_F(ManagersTest, CellsAreUsedAgainInTheirOrder)
{
    int made = 0;
    Viz::PoolManage::PoolManage<Ptr<int>> pool([&made] { return New<int>(++made); });
    const auto first = pool.Pop(), second = pool.Pop();
    pool.Push(second);
    pool.Push(second); // ignored, because two rows would get the same cell otherwise
    pool.ToPool();
    EXPECT_EQ(pool.GetData(), second);
    EXPECT_EQ(pool.Pop(), second);
    EXPECT_EQ(pool.Pop(), first);
    EXPECT_EQ(*pool.Pop(), 3);
}

TEST_F(ManagersTest, AHitStopBelongsToItsOwner)
{
    DelayActionManager::CreateInstance();
    auto& stops = *M::Common::FixedMirrorManager::CreateInstance();
    const auto hero = Make<Hearer>(), boss = Make<Hearer>();
    EXPECT_TRUE(stops.FixedMirror(*hero, nullptr, { .duration = 0.5f }));
    EXPECT_FALSE(stops.FixedMirror(*boss, nullptr, {}));
    EXPECT_EQ(world.clock.Scale(), Clock::Pause); // a very small factor instead of 0
    hero->object->Destroy(When::Now);
    Pass(0.8); // the stop ends although the hero who caused it was destroyed
    EXPECT_EQ(world.clock.Scale(), 1);
    EXPECT_TRUE(stops.FixedMirror(*boss, nullptr, { .duration = 0 })); // some moves have a hit stop without duration
    Pass(0.1);
    EXPECT_EQ(world.clock.Scale(), 1);
}
