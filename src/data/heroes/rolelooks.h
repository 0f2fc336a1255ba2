#pragma once

#include "data/dress/dresstable.h"
#include "platform/ref.h"

#include <string>
#include <vector>

/// The looks of heroes and enemies. A look is a text with attributes for a figure: `body->look = FigureText::Read(RoleLooks::Of(1001))`.
struct RoleLooks {
    struct Role {
        int32_t id = 0;
        std::string look;
    };
    struct Enemy {
        std::string name; // `urlSwf` of the enemy's row
        std::string look;
    };
    /// The attributes that change when a figure wears a costume or a weapon.
    struct Costume {
        std::string name; // `urlswf` of the costume's row
        std::string look;
    };

    /// Additional attributes for heroes from a phase on. Heroes in the second and third phase wear more.
    struct Phase {
        int32_t phase = 0;
        std::string look;
    };

    /// Another person of whom the game has a picture. It belongs to the content of a feature.
    struct Face {
        std::string feature, pack, name, look;
    };

    /// Returns the look of a hero. If the id is unknown, this is the look of the first hero.
    static std::string Of(int32_t hero, int32_t phase = 1);
    /// Returns the look of a hero or main role with the current costumes.
    static std::string Of(const User_pet& hero);
    /// Returns a look with other costumes. Unknown costumes are ignored.
    static std::string Dressed(std::string look, const DressTable& dresses);
    /// Returns the look of an enemy. If the name is unknown, this is the look of the first enemy.
    static std::string OfEnemy(std::string_view urlSwf);

    std::vector<Ptr<Role>> roles;
    std::vector<Ptr<Enemy>> enemies;
    std::vector<Ptr<Costume>> costumes;
    std::vector<Ptr<Phase>> phases;
    std::vector<Ptr<Face>> faces;
};
