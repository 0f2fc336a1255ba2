#pragma once

#include "features/dress/model/dresstable.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_pet;

/// A flat figure made of pictures, each of which belongs to a part of the costume. The template has an image for each piece, named like
/// the piece: `<Box class="BodyPart"><Image name="body" .../><Image name="leg_left" .../></Box>`. Most pieces are optional.
class BodyPart : public Box {
public:
    /// Puts costumes on. In a shop, parts without a costume keep what they wear.
    void changeDress(const DressTable& dressD, bool _isDressShop);
    /// Shows the figure's own look again.
    void revertDressOne(int32_t _part);
    void revertDressAll();
    /// Dresses it like a hero. From the second phase on, heroes have another look of their own.
    void changeDressFight(const User_pet& _userPet);
    void clearDressCache() { dressDCache = {}; }

private:
    /// One picture of the figure.
    struct Piece {
        Ref<Image> image;
        std::string own; // the template's picture
        theme::Color ownTint;
    };

    void OnCreate() override;
    void change(int32_t part, const std::string& _dressUrl);
    void ShowPictures(int32_t part, const std::string& _dressUrl);
    /// Hides all images without a picture.
    void UpdateSpriteRenderer();

    std::map<std::string, Piece, std::less<>> pieces_;
    DressTable dressDCache;
    std::string initEquipUrl; // the own look of a hero in a later phase
};

/// Shows a hero as such a figure. Without data that is the main role.
class BodyPartView : public UIViewController<User_pet> {
private:
    void UpdateUI() override;
    void UpdateUINull() override;

    Ref<BodyPart> figure;
};
