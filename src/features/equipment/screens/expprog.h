#pragma once

#include "platform/component.h"

#include <functional>
#include <string>
#include <vector>

struct Base_equip_exp;

/// Animates new experience: each frame adds a tenth of the level. The callbacks draw it and set the experience that each further level
/// needs.
class EquipExpProg : public Component {
public:
    void SetData(int32_t curLv, int32_t curExp, int32_t curExpTotal, int32_t targetExp, int32_t targetLv);
    void Play() { isRunning_ = true; }
    void Stop() { isRunning_ = false; }
    std::string ToDebug() const;

    std::function<void(int32_t lv)> OnLevelUp;
    std::function<void()> OnLevelComplete;
    std::function<void(int32_t lv, int32_t exp, int32_t span)> OnProgress;

    float tween = 0.1f;
    int32_t _curExpTotal = 0; // the experience that the current level needs

private:
    void OnFrame() override;

    int32_t _curExp = 0, _curLv = 0, _targetLv = 0, _targetExp = 0;
    bool isRunning_ = false;
};

/// The levels and experience between which the animation runs, and the kind of equipment, which decides about the experience for a level.
struct ExpProgVo {
    int32_t startExp = 0, startLv = 0, endLv = 0, endExp = 0;
    std::string strength, star;
};

struct ExpProgProgressVo {
    int32_t curExp = 0, curLv = 0; // curExp: the experience since the level `curLv` was reached
    int32_t curTotalExp = 0; // the experience that the level needs
    int32_t leastExp = 0;
    int32_t curIndexExp = 0; // the total experience at the beginning of the animation
};

/// The base class for an animation with a fixed duration. It only calls the callbacks for the beginning and the end.
class ExpProgController : public Component {
public:
    using Listener = std::function<void(const ExpProgProgressVo&)>;

    virtual void SetData(ExpProgVo vo);
    virtual void CheckForAddExpData() { tAddExp = 0; }
    virtual void Play();
    /// Ends the animation without calling the callbacks.
    virtual void Stop();

    Listener OnExpStart, OnExpProg, OnExpComplete;
    bool isAnimation = false;
    float time = 1; // the duration in seconds

protected:
    static void Tell(const Listener& listener, const ExpProgProgressVo& vo);
    Routine Run();
    RoutineHandle running_;

    ExpProgVo _curVo;
    ExpProgProgressVo progressVo;
    int32_t tAddExp = 0;
};

/// Animates the new experience of a piece of equipment.
class ExpProgEquipController : public ExpProgController {
public:
    void CheckForAddExpData() override;
    void Play() override;
    void Stop() override;

private:
    Ptr<Base_equip_exp> RowOf(int32_t lv) const;
    void Update(float share);
    void Complete();

    std::vector<Ptr<Base_equip_exp>> rows_;
};
