#include "platform/stage/set.h"

namespace Quorl2::Walk {

/// Colours the picture of its object's camera while it is enabled: `<stage.Eye/><Quorl2.Walk.CameraEffect mat="#e8c890 .6"/>`.
class CameraEffect : public Component {
public:
    stage::Tone mat;

private:
    void OnEnable() override { Show(mat); }
    void OnDisable() override { Show({}); }
    void Show(const stage::Tone& tone)
    {
        if (const Ref<stage::Eye> eye = object->Find<stage::Eye>())
            eye->tone = tone;
    }
};

}

DESCRIBE(Quorl2::Walk::CameraEffect, mat)
