#pragma once

#include "platform/sample/pieces.h"
#include "platform/stage/set.h"

/// The main screen, over the 3D town.
class MainPanel : public Component {
private:
    void OnStart() override;
    void OnClickHead() { }
    void OnClickMail() { }
    void OnClickSettings() { }
    void OnClickOpen(const std::string& view);

    Ref<Label> txtLevel, txtName, txtPower, txtChat;
    Ref<Bar> barExp;
    Ref<Purse> coin, crystal, petal;
    Ref<Column> missions;
};

/// Shows the names of people over their heads. Where two names would overlap, one moves up.
class NameTags : public Component {
public:
    static constexpr int Order = 1000; // runs after the camera has moved

private:
    struct Tag {
        Ref<stage::Body> body;
        Ref<Label> label;
    };
    void OnStart() override;
    void OnAfterFrame() override;

    Ref<stage::Set> town_;
    std::vector<Tag> tags_;
};

/// Petals that drift over the square.
class Petals : public stage::Effect {
public:
    void Light(stage::Sparks& sparks, stage::Cast& cast, float time) override;

    int32_t count = 100;
};
