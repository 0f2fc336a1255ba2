#pragma once

#include "features/heroes/model/petport.h"
#include "platform/ui/widget.h"

/// The rune slots of a hero, one below the other: worn runes lie on the colour of the hero's stars, a plus marks those that
/// can be filled, and an arrow those whose rune an open stage gives. All of them are one widget, because lists show many heroes:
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
        std::string picture; // of the rune worn
        PetPort::RuneSlot state = PetPort::RuneSlot::Nothing;
    };
    std::array<Slot, slots> slots_ {};
    theme::Color color_;
};
