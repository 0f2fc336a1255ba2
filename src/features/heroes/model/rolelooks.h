#pragma once

#include "features/dress/model/dresstable.h"
#include "platform/ref.h"

#include <string>
#include <vector>

/// How heroes and enemies look, as lines for figures: `body->look = FigureText::Read(RoleLooks::Of(1001))`.
struct RoleLooks {
    struct Role {
        int32_t id = 0;
        std::string look;
    };
    struct Enemy {
        std::string name; // its row's `urlSwf`
        std::string look;
    };
    /// What a costume or a weapon changes of its wearer.
    struct Costume {
        std::string name; // its row's `urlswf`
        std::string look;
    };

    /// What grows with a hero: from the second phase on it wears more.
    struct Phase {
        int32_t phase = 0;
        std::string look;
    };

    /// Somebody else of whom there is a picture, in the content of that feature.
    struct Face {
        std::string feature, pack, name, look;
    };

    /// An unknown hero looks like the first one.
    static std::string Of(int32_t hero, int32_t phase = 1);
    /// A hero or main role with what it wears.
    static std::string Of(const User_pet& hero);
    /// The same person in other clothes. Unknown ones change nothing.
    static std::string Dressed(std::string look, const DressTable& dresses);
    /// An unknown enemy looks like the first one.
    static std::string OfEnemy(std::string_view urlSwf);

    std::vector<Ptr<Role>> roles;
    std::vector<Ptr<Enemy>> enemies;
    std::vector<Ptr<Costume>> costumes;
    std::vector<Ptr<Phase>> phases;
    std::vector<Ptr<Face>> faces;
};
