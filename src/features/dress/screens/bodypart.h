#pragma once

#include "data/dress/dresstable.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_pet;

/// A flat figure that consists of pictures, one for each piece of the body or the costume. The template has an image for each piece, with
/// the name of the piece: `<Box class="BodyPart"><Image name="body" .../><Image name="leg_left" .../></Box>`. Most pieces are optional.
class BodyPart : public Box {
public:
    /// Changes the costumes. With `_isDressShop`, parts without a new costume keep the old one; otherwise they get the figure's own look.
    void changeDress(const DressTable& dressD, bool _isDressShop);
    /// Restores the figure's own look for one part.
    void revertDressOne(int32_t _part);
    void revertDressAll();
    /// Shows the look of a hero, which changes from the second phase on.
    void changeDressFight(const User_pet& _userPet);
    void clearDressCache() { dressDCache = {}; }

private:
    /// An image of the figure.
    struct Piece {
        Ref<Image> image;
        std::string own; // the picture in the template
        theme::Color ownTint;
    };

    void OnCreate() override;
    void change(int32_t part, const std::string& _dressUrl);
    void ShowPictures(int32_t part, const std::string& _dressUrl);
    /// Hides all images without a picture.
    void UpdateSpriteRenderer();

    std::map<std::string, Piece, std::less<>> pieces_;
    DressTable dressDCache;
    std::string initEquipUrl; // the name of a hero's own look in a later phase
};

/// Shows a hero as such a figure. Without an argument this is the main role.
class BodyPartView : public UIViewController<User_pet> {
private:
    void UpdateUI() override;
    void UpdateUINull() override;

    Ref<BodyPart> figure;
};
