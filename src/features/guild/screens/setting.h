#pragma once

#include "platform/ui/widgets.h"

/// The conditions for new members of the guild: the lowest level and power, and whether applicants are accepted automatically. Changes are
/// sent when the dialog closes.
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

    Ref<Toggle> tickAutio, tickHand; // tickAutio: applicants are accepted automatically; tickHand: the leader or an elder decides
    Ref<Input> txtPower, txtLv;
    bool oldAuto = false;
    std::string oldPower, oldLV;
};
