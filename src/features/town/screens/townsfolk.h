#pragma once

#include "platform/stage/body.h"

struct Base_npc;

/// Somebody of the town, by the number in the table. The name comes from there.
/// `<Object position="-9,0,-7"><stage.Body look="..."/><TownNpc id="1"/></Object>`
class TownNpc : public Component {
public:
    /// Turns to the player's role and says its line.
    void Talk();

    int32_t nid = 0;

    static constexpr float Near = 2; // where one can talk

private:
    void OnStart() override;
    void OnFrame() override;
    void Look();

    Ptr<Base_npc> row_;
    bool isNear_ = false;
    float turn_ = 0; // of the body: where it looks by itself, and where to now
    float wanted_ = 0;
};

/// Walks round the fountain, stops now and then, and goes on.
class Stroller : public Component {
public:
    float pace = 1; // in units of the world for each second; below 0 the other way round
    float rest = 5; // seconds

private:
    void OnStart() override;
    void OnFrame() override;
    void SetOut();
    void Stop();

    bool isWalking_ = false;
};
