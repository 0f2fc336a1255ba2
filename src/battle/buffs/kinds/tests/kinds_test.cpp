#include "battle/actors/hits/hit.h"
#include "battle/actors/tagmanager.h"
#include "battle/buffs/buffcontroller.h"
#include "battle/fighter/ostrel.h"
#include "battle/fighter/player.h"
#include "battle/net/netcharacter.h"
#include "platform/room/rooms.h"
#include "testing/game.h"

using namespace M;
using namespace M::Buff;
using BaseClass::StageObjectTag;

namespace {

class BuffKindsTest : public GameTest {
protected:
    BuffKindsTest()
    {
        Ostrel::CreateInstance();
        BaseClass::TagManager::CreateInstance();
        BuffManager::CreateInstance();
        Ostrel::StartFight();
        own = Make(StageObjectTag::Player, 0);
        foe = Make(StageObjectTag::Opponent, 3);
        client.Pass(0.1);
    }

    Ref<Battle::Character> Make(StageObjectTag side, float away)
    {
        const auto made = world.Create("raider");
        made->transform->position.z = away;
        const auto fighter = made->Add<Battle::Enemy>();
        fighter->fighter = "raider";
        fighter->m_stageObjectTag = side;
        fighter->SetLocalIsActivated(true);
        fighter->Initialize();
        fighter->InitCharacterProperty(nullptr);
        fighter->LifePoints(1000);
        fighter->CurrentLifePoints(1000);
        return fighter;
    }

    void Renew()
    {
        for (const auto& fighter : { own, foe }) {
            fighter->buff->Clear();
            fighter->IsDied(false);
            fighter->LifePoints(1000);
            fighter->CurrentLifePoints(1000);
        }
    }

    Ptr<BaseBuff> Give(int32_t id, std::string_view parameters, float seconds)
    {
        const auto values = New<Parameters>();
        const json::value parsed = json::parse(parameters);
        for (const auto& [key, value] : parsed.as_object())
            (*values)[std::string(key)] = value;
        const Ptr<BaseBuff> buff = own->buff->CreateBuff(SourceType::Skill, BuffData { .id = id, .value = values, .duration = seconds });
        own->buff->AddBuff(buff, id);
        return buff;
    }

    /// Calls the buffs of both fighters as a real hit does.
    static void Strike(Battle::Character& hit, Battle::Character& hurt, float damage)
    {
        Hit info;
        info.buffCrit = true;
        bool isDied = false;
        hit.buff->BeforeHitUpdate(hit, hurt, info);
        hurt.buff->BeforeHurtUpdate(hit, hurt, info);
        hit.buff->CritUpdate(hit, hurt, info, false, 0);
        hit.buff->ComboUpdate(hit, hurt);
        hurt.CurrentLifePoints(hurt.CurrentLifePoints() - damage);
        hit.buff->AfterHitUpdate(hit, hurt, info, isDied, damage);
        hurt.buff->HurtUpdate(hit, hurt, info, isDied, damage);
    }

    Ref<Battle::Character> own, foe;
};

}

TEST_F(BuffKindsTest, EachLeavesNothingBehind)
{
    constexpr const char* parameters
        = R"({"hp":5,"hpM":1,"hp1M":50,"hp2":5,"hp2M":1,"atk":5,"atkM":5,"def":5,"defM":5,"value":5,"speed":1,"speedM":5,
        "hurt":5,"hurtM":5,"hurt1M":5,"hurt2M":5,"critR":5,"critHurtM":5,"gauge":5,"gaugeM":5,"gaugeUsageM":5,"cdM":5,"tenM":5,"valueM":5,
        "duration":0.1,"t1":1,"dis":9,"combo":-1,"combo1":-1,"existsBuffs":[91001],"probability":1,"moveTimes":1})";
    int32_t kinds = 0;
    for (int32_t id = 10001; id < 92009; id = id == 10044 ? 90101 : id + 1) {
        SCOPED_TRACE(id);
        Renew();
        const Ptr<BaseBuff> buff = Give(id, parameters, 0.2f);
        const BaseBuff& made = *buff;
        if (typeid(made) == typeid(BaseBuff))
            continue;
        ++kinds;
        client.Pass(0.06);
        Strike(*own, *foe, 10);
        Strike(*foe, *own, 10);
        client.Pass(0.06);
        EXPECT_TRUE(std::isfinite(own->CurrentLifePoints()) && std::isfinite(foe->CurrentLifePoints()));
        client.Pass(0.4);
        own->buff->RemoveBuff(buff); // one kind of buff stays until its fighter dies
        client.Pass(0.06);
        for (const auto& fighter : { own, foe }) {
            EXPECT_TRUE(fighter->buff->buffs().empty());
            EXPECT_TRUE(static_cast<const FrameTotals&>(*fighter->buff) == FrameTotals());
            EXPECT_EQ(fighter->buff->hp(), 0);
        }
        Give(id, parameters, 9);
        own->IsDied(true);
        own->object->Active(false);
        own->buff->Update();
        own->object->Active(true);
        EXPECT_TRUE(own->buff->buffs().empty()) << "it outlived its fighter";
    }
    EXPECT_GT(kinds, 140);
}

TEST_F(BuffKindsTest, OneGivesAnotherAsLongAsAMovePlays)
{
    Give(92008, R"({"existsMove":"Attack1","buffId":10019,"atkM":30})", 9);
    client.Pass(0.1);
    EXPECT_EQ(own->buff->atkPhyMul, 0);
    own->CastMove(own->GetMove("Attack1"), true);
    client.Pass(0.2);
    EXPECT_NEAR(own->buff->atkPhyMul, 0.3f, 0.001f);
    client.Pass(1.5);
    EXPECT_EQ(own->buff->atkPhyMul, 0);
}

TEST_F(BuffKindsTest, HalfASecondIsAsLongAfterWeeks)
{
    const float step = world.clock.StepLength(), longest = world.clock.LongestFrame();
    constexpr float weeks = 4'000'000;
    world.clock.StepLength(weeks);
    world.clock.LongestFrame(weeks);
    world.clock.Advance(weeks);
    ASSERT_TRUE(world.clock.TakeStep());
    world.clock.StepLength(step);
    world.clock.LongestFrame(longest);
    for (int i = 0; i < 5; ++i) {
        Give(10019, R"({"atkM":30})", 0.5f);
        own->ControlsScript()->SetInvincable(0.5f, false, 0);
        client.Pass(0.42);
        EXPECT_NEAR(own->buff->atkPhyMul, 0.3f, 0.001f);
        EXPECT_TRUE(own->ControlsScript()->isInvincable());
        client.Pass(0.16);
        EXPECT_EQ(own->buff->atkPhyMul, 0);
        EXPECT_FALSE(own->ControlsScript()->isInvincable());
    }
}

TEST_F(BuffKindsTest, BlowsOfOneFrameDoNotAddUp)
{
    Give(91326, R"({"hurtM":25})", 9);
    client.Pass(0.1);
    for (int i = 0; i < 3; ++i) {
        own->buff->ResetHit();
        Strike(*foe, *own, 1);
        EXPECT_NEAR(own->buff->bearHurtMultiply + own->buff->bearHurtMultiplyTemp, -0.25f, 0.001f);
    }
}

TEST_F(BuffKindsTest, TheyDoWhatTheyAreFor)
{
    const auto life = [](const Battle::Character& fighter) { return fighter.CurrentLifePoints(); };
    struct Case {
        int32_t id;
        const char* parameters;
        float ownLife, damage; // the fighter's life before it strikes and is struck, and the damage of both blows
        std::function<float()> seen;
        float expected;
    };
    const Case cases[] = {
        { 10019, R"({"atkM":30})", 1000, 0, [&] { return own->buff->atkPhyMul; }, 0.3f },
        { 90102, R"({"def":12.7})", 1000, 0, [&] { return float(own->buff->defPhy); }, 12 },
        { 10013, R"({"hpM":10,"critR":5})", 550, 0, [&] { return own->buff->critRate; }, 0.2f },
        { 10013, R"({"hpM":10,"critR":5})", 1300, 0, [&] { return own->buff->critRate; }, 0 },
        { 10027, R"({"defM":4})", 1000, 0, [&] { return own->buff->defPhyMul - foe->buff->defPhyMul; }, 0.04f },
        { 10002, R"({"speedM":25,"duration":2})", 1000, 10, [&] { return foe->buff->moveSpeedMultiply; }, -0.25f },
        { 10033, R"({"defM":12,"duration":4})", 1000, 10, [&] { return foe->buff->defPhyMul; }, -0.12f },
        { 10004, R"({"hpM":5,"duration":4,"spacing":9})", 1000, 10, [&] { return life(*foe); }, 940 },
        { 10005, R"({"hp":300,"hpM":20,"duration":5})", 900, 10, [&] { return own->buff->hp(); }, 200 },
        { 10010, R"({"value":50})", 500, 100, [&] { return life(*own); }, 450 },
        { 10037, R"({"hpM":35,"defM":25,"duration":6})", 300, 10, [&] { return own->buff->defPhyMul; }, 0.25f },
        { 90901, R"({"hp":20})", 1000, 10, [&] { return life(*foe); }, 970 },
        { 91305, R"({"hp1M":30,"hurt1M":30,"hp2M":60,"hurt2M":20})", 500, 0, [&] { return own->buff->hurtMultiply; }, 0.2f },
        { 91401, R"({"atk":50,"atkM":10})", 1000, 0, [&] { return float(own->buff->atkPhy) + own->buff->atkPhyMul; }, -50 },
        { 91316, R"({"atkM":10,"duration":3})", 1000, 0, [&] { return own->buff->atkPhyMul; }, 0.1f },
    };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.id);
        Renew();
        Give(each.id, each.parameters, 9);
        own->CurrentLifePoints(each.ownLife);
        Strike(*own, *foe, each.damage);
        Strike(*foe, *own, each.damage);
        client.Pass(0.1);
        EXPECT_NEAR(each.seen(), each.expected, 0.001f);
    }
}

/// The copies of a fighter in a room only receive the time at which a buff ends.
TEST_F(BuffKindsTest, OneThatIsGivenAnewLastsLongerOnAllMachines)
{
    using Battle::NetEnemy;
    const Ref<NetEnemy> copy = own->object->Add<NetEnemy>();
    own->RumqRPC_SetNetControl(true);
    const auto tell = [&](double seconds) {
        constexpr int32_t frozen = 704730;
        const std::vector<int32_t> told { frozen, 1, int32_t((world.Get<Rooms>().Time() + seconds) * 10) };
        copy->RumqRPC_SynchronizationProperties(NetEnemy::NET_BUFFS, room::Value(told));
    };
    tell(1);
    client.Pass(0.6);
    tell(1);
    client.Pass(0.6);
    EXPECT_EQ(own->buff->buffs().size(), 1);
    client.Pass(0.6);
    EXPECT_TRUE(own->buff->buffs().empty());
    tell(1);
    EXPECT_EQ(own->buff->buffs().size(), 1) << "its end came here a moment before the news";
}

TEST_F(BuffKindsTest, ShieldsAreNoLife)
{
    own->CurrentLifePoints(500);
    own->buff->AddHPAdd(1, 300, world.clock.StepNow(), 9, {});
    foe->CopyProperty(*own); // the second hero replaces the first one, and then the first one the second
    EXPECT_EQ(foe->CurrentLifePoints(), 500);
    own->CopyProperty(*foe);
    EXPECT_EQ(own->CurrentLifePoints(), 800);
    own->buff->AddHPAdd(2, 300, world.clock.StepNow(), 9, {});
    Give(90603, R"({"hp":100})", 9);
    client.Pass(0.1);
    EXPECT_GE(own->OwnLife(), 600) << "the zone stops healing too early";
}
