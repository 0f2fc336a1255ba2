#pragma once

#include "battle/buffs/basebuff.h"

#include "core/managers.h"

#include <map>

class User_skill_buff;

namespace M::Buff {

/// The values of a new buff. Those that aren't set keep the default of the buff's class.
struct BuffData {
    int32_t id = -1;
    Ptr<const Parameters> value {};
    std::optional<int32_t> type2 {}, sId {}, trigger {};
    std::optional<float> probability {}, duration {}, spacing {}, cd {}; // a negative duration lasts for the whole battle
    std::optional<int32_t> lv {};
    // templates of effects: at the beginning, during the buff, at the end, at each tick, when it is triggered
    std::array<std::string, 5> effects {};
};

/// The buffs of one fighter, in the order in which they were added, and its shields. It inherits the totals that buffs change:
/// `character->buff->atkPhy += 50`. While the controller calls its buffs, they may add or remove others, or kill the fighter. Buffs that
/// are added meanwhile are called, too.
class BuffController : public BuffValues {
public:
    using Object = Battle::BattleStageObject;

    /// A shield: life points that take damage before the fighter's own life does.
    struct HpAdd {
        int32_t id = 0; // id of the buff that created the shield
        float hp = 0;
        double time = 0;
        float duration = 0;
        std::function<void()> onRemove;
    };

    explicit BuffController(Object& owner);

    // Creating, adding and removing buffs

    /// Creates a buff. If the fighter already has one with this id and a duration, that one gets the new values instead. An unknown class
    /// of buff only shows its effects.
    Ptr<BaseBuff> CreateBuff(SourceType sourceType, const BuffData& data);
    /// Does the same with the values of a skill's buff in the tables.
    Ptr<BaseBuff> CreateBuff(SourceType sourceType, const User_skill_buff& skillBuff);
    /// Creates a buff and adds it, unless its cooldown or its probability prevents that. Returns the buff in any case.
    Ptr<BaseBuff> AddBuff(SourceType sourceType, const User_skill_buff& skillBuff);
    /// Adds a buff, unless its cooldown or its probability prevents that.
    void AddBuff(const Ptr<BaseBuff>& buff, int32_t id);
    void RemoveBuff(const Ptr<BaseBuff>& buff);
    /// Removes all buffs that come from any of these sources.
    void RemoveBuff(SourceType sourceType);
    /// Removes all buffs, shields and cooldowns.
    void Clear();

    // Queries. Buffs without a duration don't count, as they end at once.

    /// Returns whether the fighter has a buff with this id. Buffs without a duration don't count, as they end at once.
    bool ExistsBuff(int32_t id) const;
    bool ExistsBuff(std::span<const int32_t> ids) const;
    /// Returns the first buff for which `match` returns true, or null. Those without a duration count, too.
    Ptr<BaseBuff> FindBuff(const std::function<bool(const BaseBuff&)>& match) const;
    /// Returns the first buff of exactly this class, not of a derived one, or null.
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
    /// All buffs. The list can contain null while the controller calls its buffs.
    const std::vector<Ptr<BaseBuff>>& buffs() const { return buffs_; }

    // Events. Each function notifies all buffs.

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
    /// Called when the fighter picks up an item with this value. Buffs may change the value.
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

    /// Updates all buffs, and removes those that are over or that the fighter's death ends. Called in each frame, after the totals of
    /// all fighters have been reset.
    void Update();

    // Shields

    /// Returns how many life points all shields have together.
    float hp() const;
    /// Adds a shield, or replaces the one with the same id.
    HpAdd& AddHPAdd(int32_t id, float hp, double time, float duration, std::function<void()> onRemove);
    const HpAdd* GetHpAdd(int32_t id) const;
    /// Removes the shield that a buff has created, if it is still there, and calls its `onRemove`.
    void RemoveHpAdd(int32_t id);
    /// Subtracts damage from the shields. The one with the shortest duration comes first.
    void DoUpdateHpAdd(float loss);

    Ref<Object> owner;

private:
    /// Calls a function for each buff. A buff that is removed meanwhile leaves null in the list; these entries are erased after the
    /// outermost call.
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
    std::map<int32_t, double> lastAdded_; // time of the last addition, by buff id; only for buffs with a cooldown
};

/// Registers a class of buffs under its id. If the id is already taken, the program ends. Each class does so itself: `const bool registered
/// = RegisterBuff(10001, [] { return New<Poison>(); });`
bool RegisterBuff(int32_t classId, std::function<Ptr<BaseBuff>()> make);

/// Updates the buffs of all fighters of a battle.
class BuffManager : public BaseINetSingleton<BuffManager> {
public:
    using Controller = std::shared_ptr<BuffController>;

    /// Adds a fighter's controller. Does nothing if it was added before.
    void AddBuffController(const Controller& controller);
    void RemoveBuffController(const Controller& controller) { std::erase(controllers_, controller); }

private:
    void OnFrame() override;

    std::vector<Controller> controllers_;
};

}
