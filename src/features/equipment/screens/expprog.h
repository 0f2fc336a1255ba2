#pragma once

#include "platform/component.h"

#include <functional>
#include <string>
#include <vector>

struct Base_equip_exp;

/// Experience that runs up frame by frame, a tenth of the level at a time. Its owner draws it, and tells how long each next
/// level is.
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
    int32_t _curExpTotal = 0; // of the present level

private:
    void OnFrame() override;

    int32_t _curExp = 0, _curLv = 0, _targetLv = 0, _targetExp = 0;
    bool isRunning_ = false;
};

/// From where to where experience runs, and for which kind of equipment.
struct ExpProgVo {
    int32_t startExp = 0, startLv = 0, endLv = 0, endExp = 0;
    std::string strength, star;
};

struct ExpProgProgressVo {
    int32_t curExp = 0, curLv = 0; // within its level
    int32_t curTotalExp = 0; // of the level
    int32_t leastExp = 0;
    int32_t curIndexExp = 0; // in all, when it began
};

/// A run of a fixed length. This one only tells its beginning and its end.
class ExpProgController : public Component {
public:
    using Listener = std::function<void(const ExpProgProgressVo&)>;

    virtual void SetData(ExpProgVo vo);
    virtual void CheckForAddExpData() { tAddExp = 0; }
    virtual void Play();
    /// Ends a run without calling its callbacks.
    virtual void Stop();

    Listener OnExpStart, OnExpProg, OnExpComplete;
    bool isAnimation = false;
    float time = 1; // seconds

protected:
    static void Tell(const Listener& listener, const ExpProgProgressVo& vo);
    Routine Run();
    RoutineHandle running_;

    ExpProgVo _curVo;
    ExpProgProgressVo progressVo;
    int32_t tAddExp = 0;
};

/// A run through the levels of a piece of equipment.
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
