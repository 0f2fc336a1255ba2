#pragma once

#include "features/dress/model/dresstable.h"
#include "platform/stage/body.h"

namespace M::MountPoints {

/// Dresses a figure: it keeps the description of the figure in its own clothes and adds those of the costumes to it.
class DressUpController {
public:
    /// Whom it dresses, and how that one looks without costumes.
    void Person(Ref<stage::Body> body, std::string ownLook);

    /// Puts on what the table names, and takes off the rest. If it is only tried on, the rest stays.
    void changeDress(const DressTable& dressD, bool isDressShop = false);
    /// The same with the text of another player's costumes: four names with commas between them. Other texts change nothing.
    void changeDress(std::string_view dressStr, bool isDressShop = false);
    void revertDressAll();
    void revertDressOne(int32_t part);

    const DressTable& Worn() const { return dressDCache_; }

    std::string InitEquipUrl; // the model whose look it had at first

private:
    void Show();

    Ref<stage::Body> body_;
    std::string ownLook_;
    DressTable dressDCache_;
};

}
