#pragma once

#include "ui/framework/views/uiviewcontroller.h"

struct Base_skill_aoyiopen;
class VideoPlayer;

/// The film that shows what an ultimate skill does. It is downloaded when a player looks at it first, and kept. It waits on its first
/// picture until the player starts it.
class HeroPetMovieController : public UIDataController<Base_skill_aoyiopen> {
public:
    void SetData(const Ptr<Base_skill_aoyiopen>& film, bool isShow);

private:
    void OnCreate() override;
    void OnFrame() override;
    std::filesystem::path File() const;
    std::filesystem::path Folder() const;
    void Load();
    void TakeArrived();
    void OnDamaged(const std::string& why);
    void Fail(const std::string& why);
    void MoviePlay();
    void MoviePause();
    void ChangeVolume();
    void ShowTime();
    void ShowButtons();

    Ref<VideoPlayer> videoPlayer;
    Ref<Button> BtnPlay, BtnPause;
    Ref<Bar> movieSlider;
    Ref<Label> movieTime;
    Ref<Slider> volumeSlider;
};
