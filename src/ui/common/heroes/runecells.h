#pragma once

#include "data/heroes/port.h"
#include "platform/ui/widget.h"

/// The rune slots of a hero, one below the other. Worn runes have the colour of the hero's stars as a background, a plus marks slots that
/// can be filled, and an arrow those whose rune can be got in an open stage. All slots are a single widget, because lists show many heroes:
/// `<RuneCells id="runes"/>`.
class RuneCells : public Widget {
public:
    void Show(const User_pet& hero);
    bool Has(PetPort::RuneSlot state) const;

protected:
    glm::vec2 Content(float) override { return { size, size * slots + apart * (slots - 1) }; }
    bool Fills() const override { return false; }
    void Paint(theme::Painter& painter) override;

private:
    static constexpr int32_t slots = 6;
    static constexpr float size = 13, apart = 3;

    struct Slot {
        std::string picture; // the picture of the worn rune
        PetPort::RuneSlot state = PetPort::RuneSlot::Nothing;
    };
    std::array<Slot, slots> slots_ {};
    theme::Color color_;
};
