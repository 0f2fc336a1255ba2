#pragma once

#include "platform/stage/body.h"

/// A mount, alone or with a rider, which is loaded from a pack. Its template names the figure: `<Object name="Mount1" pack="mounts/mount1">
/// <stage.Body look="horse"/><RidingAPetModel/></Object>`.
class RidingAPetModel : public Component {
public:
    static constexpr auto RUN = "Run", IDLE = "Idle", IDLE2 = "Idle2";

    enum class Moves : uint8_t { Yes, No };
    enum class Place : uint8_t { Town, Screen };
    using Made = std::function<void(Ref<RidingAPetModel>)>;

    /// Loads a mount and adds it to `layer`. The part of `loadId` before the first "_" is the mount's name. `onComplete` gets null if there
    /// is no such mount, and isn't called if the layer was destroyed meanwhile.
    static void CreateRidingAPet(
        std::string_view loadId, Ref<GameObject> layer, Made onComplete, Moves moves = Moves::Yes, Place place = Place::Town);

    /// Plays "Run", "Idle" or "Idle2" from its start, if this animal has a clip for it.
    void SetAction(std::string_view action);
    const stage::FigureText& Figure() const { return body_->look; }

    Ref<Transform> person; // the rider
    bool isUI = false; // whether it stands alone in a screen

private:
    void OnCreate() override;
    void OnAfterFrame() override;

    Ref<stage::Body> body_;
    int32_t idleTimes_ = 0; // how many times "Idle" has been played in a row
};
