#pragma once

#include "platform/ui/widgets.h"

/// The screen with the map of the towns. The player turns its pages by buttons or by dragging, and can travel to the town on the page.
class ControllerMap : public Component {
public:
    /// Loads a town, such as "scene_2" for "2". With `showsFilm`, the town's cutscene plays on the player's first visit.
    static void Travel(const std::string& town, bool showsFilm = false);

private:
    void OnStart() override;
    void btnLeft() { Turn(-1); }
    void btnRight() { Turn(1); }
    void changeScene();
    void closeUI();
    void OnDragEnd(Touch touch);
    void Turn(int32_t by);
    void ShowPage(float from);

    Ref<Widget> page;
    Ref<Image> picture, headImg;
    Ref<Label> titleName, infoText, pageText;
    Ref<Button> leftBtn, rigthBtn, btnGo;
    int32_t curMapIndex = 1, mapMaxPage = 3;
};
