#pragma once

#include "data/dress/dresstable.h"
#include "platform/stage/body.h"

namespace M::MountPoints {

/// Dresses a figure. It stores how the figure looks in its own clothes, and adds the costumes to that.
class DressUpController {
public:
    /// Sets the figure to dress, and how it looks without costumes.
    void Person(Ref<stage::Body> body, std::string ownLook);

    /// Puts on the parts that the table names, and takes off all others. With `isDressShop`, the figure only tries them on, and the others
    /// stay.
    void changeDress(const DressTable& dressD, bool isDressShop = false);
    /// The same with another player's costumes as a text: four names of models, separated by commas. Invalid texts change nothing.
    void changeDress(std::string_view dressStr, bool isDressShop = false);
    void revertDressAll();
    void revertDressOne(int32_t part);

    const DressTable& Worn() const { return dressDCache_; }

    std::string InitEquipUrl; // the model that determines the figure's own look

private:
    void Show();

    Ref<stage::Body> body_;
    std::string ownLook_;
    DressTable dressDCache_;
};

}
