#pragma once

#include "battle/hud/worldpointtorectanglecontroller.h"

class Bar;
class Label;

namespace M {

struct CharacterInfo;

namespace Battle {

class BattleStageObject;
class Character;

/// Where a fighter's life and name show: on a panel at the border, in the large bar of a boss, or over its head.
enum class LifePlace : uint8_t { Panel, LargeBar, OverHead };
LifePlace PlaceOfLife(const Character& fighter);

namespace Common {

/// The life bar that a fighter holds. There may be one without any picture.
class IBloodInfo {
public:
    virtual ~IBloodInfo() = default;
    virtual Ref<BattleStageObject> Owner() const = 0;
    /// Called when the fighter doesn't need the bar any more.
    virtual void Despawn() = 0;
};

/// What all life bars share: whose they are, and how they go back to the pool "InGamePool".
class BaseBloodInfo : public M::Common::WorldPointToRectangleController, public IBloodInfo {
public:
    Ref<BattleStageObject> Owner() const override;
    void Despawn() override;
    /// Ties the bar to a fighter. Without a transform it hangs over the fighter's head.
    virtual void SetFollowTransform(const Ref<Character>& owner, const Ref<Widget>& parent, const Ref<Transform>& worldTr);

    std::string overrideOwnerName; // in place of the fighter's own
    Ref<BaseBloodInfo> name; // over the fighter's head, if the bar is far from it; it goes with the bar

protected:
    virtual void OnGetHit(CharacterInfo& from, CharacterInfo& to);
    bool Follow(glm::vec3& point) override;
    /// Lets go of the fighter.
    void Release();
    void OnDisable() override;

    Ref<Character> _owner;
    bool isShow = false; // asked for, not yet shown
    bool isDestroy = false; // on its way back to the pool
};

}

namespace Controller {

/// The bar over a fighter's head. It comes with a hit, and goes when nothing has happened for a while.
class BloodInfoController : public Common::BaseBloodInfo {
public:
    void SetFollowTransform(const Ref<Character>& owner, const Ref<Widget>& parent, const Ref<Transform>& worldTr) override;
    void UpdatePosition() override;

    float fadeInTime = 0.5f, fadeOutTime = 0.5f;
    float duration = 5; // seconds after the last hit
    bool alwaysShow = false;

protected:
    virtual void UpdateName() { }
    /// Returns the part that fades in and out.
    virtual Widget& Faded() const { return Own(); }
    void ShowUI();
    void HideUI();

    Ref<Bar> hpSlider;

private:
    void UpdateOwner();
    void FadeTo(float alpha, float seconds);
    void EndPhase();
    void Hide();
    void Return();

    bool isInShow_ = false;
    double showTime_ = 0;
};

/// The same for officers and the lieutenant. Their names always show.
class LieutenantGeneralBloodInfoController : public BloodInfoController {
private:
    void UpdateName() override;
    Widget& Faded() const override;

    Ref<Label> textName;
};

/// The name alone, while its fighter shows it.
class FighterNameController : public Common::BaseBloodInfo {
public:
    void UpdatePosition() override;

private:
    Ref<Label> nameText;
};

}

}

}
