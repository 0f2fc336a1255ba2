#pragma once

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
    /// What a costume changes of its wearer.
    struct Costume {
        int32_t suit = 0;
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

    /// An unknown hero looks like the first one. Suit 0 is no costume.
    static std::string Of(int32_t hero, int32_t suit = 0, int32_t phase = 1);
    /// An unknown enemy looks like the first one.
    static std::string OfEnemy(std::string_view urlSwf);

    std::vector<Ptr<Role>> roles;
    std::vector<Ptr<Enemy>> enemies;
    std::vector<Ptr<Costume>> costumes;
    std::vector<Ptr<Phase>> phases;
    std::vector<Ptr<Face>> faces;
};
