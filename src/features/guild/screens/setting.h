#pragma once

#include "platform/ui/widgets.h"

/// Who may join the guild: everybody who applies or only those who are accepted, and from which level and power on. Closing it sends
/// what has changed.
class Guild_Setting : public Box {
public:
    static void Show(Ref<GameObject> parent);

private:
    void OnStart() override;
    void OnClickClose();
    void OnAutomatic(bool isOn);
    void OnByHand(bool isOn);
    void OnChangePower();
    void OnChangeLv();

    Ref<Toggle> tickAutio, tickHand; // takes everybody; asks the leader
    Ref<Input> txtPower, txtLv;
    bool oldAuto = false;
    std::string oldPower, oldLV;
};
