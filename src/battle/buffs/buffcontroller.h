#pragma once

#include "battle/buffs/basebuff.h"

#include "core/managers.h"

#include <map>

class User_skill_buff;

namespace M::Buff {

/// One application of a buff. What is left out stays as its class has it.
struct BuffData {
    int32_t id = -1;
    Ptr<const Parameters> value {};
    std::optional<int32_t> type2 {}, sId {}, trigger {};
    std::optional<float> probability {}, duration {}, spacing {}, cd {}; // a duration below 0 lasts for the whole battle
    std::optional<int32_t> lv {};
    std::array<std::string, 5> effects {}; // at its beginning, all the time, at its end, at each tick, when it is triggered
};

/// The buffs of one fighter, in the order in which they came, and its shields. The totals that it inherits are what they change:
/// `character->buff->atkPhy += 50`.
///
/// Buffs may add and remove others, and end their fighter, while it walks through them. Those that come during a walk have their
/// turn in it.
class BuffController : public BuffValues {
public:
    using Object = Battle::BattleStageObject;

    /// Damage that is taken before life.
    struct HpAdd {
        int32_t id = 0; // of its buff
        float hp = 0;
        double time = 0;
        float duration = 0;
        std::function<void()> onRemove;
    };

    explicit BuffController(Object& owner);

    // Coming and going

    /// Makes a buff, or renews the one of this id that the fighter has. An unknown kind shows its effects and does nothing else.
    Ptr<BaseBuff> CreateBuff(SourceType sourceType, const BuffData& data);
    /// The same of what the tables say.
    Ptr<BaseBuff> CreateBuff(SourceType sourceType, const User_skill_buff& skillBuff);
    /// Makes it and takes it in, if its cooldown and its chance allow that. Returns it in any case.
    Ptr<BaseBuff> AddBuff(SourceType sourceType, const User_skill_buff& skillBuff);
    void AddBuff(const Ptr<BaseBuff>& buff, int32_t id);
    void RemoveBuff(const Ptr<BaseBuff>& buff);
    /// Those that come from any of these sources.
    void RemoveBuff(SourceType sourceType);
    /// The fighter goes back to its pool: whoever is taken from it next has nothing of this one.
    void Clear();

    // Questions. A buff without a duration is over as soon as it came.

    bool ExistsBuff(int32_t id) const;
    bool ExistsBuff(std::span<const int32_t> ids) const;
    Ptr<BaseBuff> FindBuff(const std::function<bool(const BaseBuff&)>& match) const;
    /// Of exactly this class.
    template <class T> Ptr<T> FindBuff() const
    {
        return FindBuff([](const BaseBuff& buff) { return typeid(buff) == typeid(T); }).template As<T>();
    }
    template <class T> Ptr<T> FindBuff(int32_t id) const
    {
        return FindBuff([id](const BaseBuff& buff) {
            return typeid(buff) == typeid(T) && buff.id == id && buff.duration > 0;
        }).template As<T>();
    }
    /// May hold null while a buff is being called.
    const std::vector<Ptr<BaseBuff>>& buffs() const { return buffs_; }

    // What happens to the fighter; each buff hears of it.

    void BeforeUseSkill()
    {
        Tell([](BaseBuff& buff) { buff.BeforeUseSkill(); });
    }
    void BeforeHitUpdate(Object& hit, Object& hurt, Hit& info)
    {
        Tell([&](BaseBuff& buff) { buff.BeforeHitUpdate(hit, hurt, info); });
    }
    void AfterHitUpdate(Object& hit, Object& hurt, Hit& info, bool isDied, float damage)
    {
        Tell([&](BaseBuff& buff) { buff.AfterHitUpdate(hit, hurt, info, isDied, damage); });
    }
    void BeforeHurtUpdate(Object& hit, Object& hurt, Hit& info)
    {
        Tell([&](BaseBuff& buff) { buff.BeforeHurtUpdate(hit, hurt, info); });
    }
    void HurtUpdate(Object& hit, Object& hurt, Hit& info, bool& isDied, float damage)
    {
        Tell([&](BaseBuff& buff) { buff.HurtUpdate(hit, hurt, info, isDied, damage); });
    }
    void CritUpdate(Object& hit, Object& hurt, Hit& info, bool isDied, float damage)
    {
        Tell([&](BaseBuff& buff) { buff.CritUpdate(hit, hurt, info, isDied, damage); });
    }
    void ComboUpdate(Object& hit, Object& hurt)
    {
        Tell([&](BaseBuff& buff) { buff.ComboUpdate(hit, hurt); });
    }
    void HPChangeUpdate(Object& changed)
    {
        Tell([&](BaseBuff& buff) { buff.HPChangeUpdate(changed); });
    }
    /// The fighter takes something that is worth so much.
    void PickedItemsUpdate(Object& taker, float& value)
    {
        Tell([&](BaseBuff& buff) { buff.PickedItemsUpdate(taker, value); });
    }
    void BeforeDiedUpdate(Object& died, bool& isDied)
    {
        Tell([&](BaseBuff& buff) { buff.BeforeDiedUpdate(died, isDied); });
    }
    void AfterDiedUpdate(Object& died)
    {
        Tell([&](BaseBuff& buff) { buff.AfterDiedUpdate(died); });
    }

    /// In each frame, after the totals of all fighters were reset. Buffs that are over leave.
    void Update();

    // Shields

    float hp() const;
    HpAdd& AddHPAdd(int32_t id, float hp, double time, float duration, std::function<void()> onRemove);
    const HpAdd* GetHpAdd(int32_t id) const;
    void RemoveHpAdd(int32_t id);
    /// They take the loss: first the one that ends first.
    void DoUpdateHpAdd(float loss);

    Ref<Object> owner;

private:
    /// A buff that leaves during a walk leaves a gap, which is closed after the last walk.
    template <class Call>
    void Tell(Call&& call)
    {
        ++walks_;
        for (size_t i = 0; i < buffs_.size(); ++i) {
            if (const Ptr<BaseBuff> buff = buffs_[i])
                Guard(owner.Get(), "buff", [&] { call(*buff); });
        }
        if (--walks_ == 0)
            std::erase(buffs_, nullptr);
    }

    std::vector<Ptr<BaseBuff>> buffs_;
    int32_t walks_ = 0;
    std::vector<HpAdd> shields_;
    std::map<int32_t, double> lastAdded_; // by id, of buffs that have a cooldown
};

/// Makes a buff of one class. Each class registers itself under its number:
/// `const bool registered = RegisterBuff(10001, [] { return New<Poison>(); });`
bool RegisterBuff(int32_t classId, std::function<Ptr<BaseBuff>()> make);

/// Moves all buffs of a battle on.
class BuffManager : public BaseINetSingleton<BuffManager> {
public:
    using Controller = std::shared_ptr<BuffController>;

    /// Once, however often it is called.
    void AddBuffController(const Controller& controller);
    void RemoveBuffController(const Controller& controller) { std::erase(controllers_, controller); }

private:
    void OnFrame() override;

    std::vector<Controller> controllers_;
};

}
