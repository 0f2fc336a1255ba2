#pragma once

#include "platform/stage/scenery.h"

#include <unordered_map>

/// Light that is worked out once, when a place is opened, instead of in each frame.
namespace stage {

/// The light that reaches one corner of a mesh, beside the sun's and the sky's own colours.
struct alignas(4) Lit {
    uint8_t lamps[3] { 0, 0, 0 }; // what lamps and windows add; 255 is twice the full colour
    uint8_t open = 255; // how much of the sky it sees
    uint8_t sun = 255; // whether the sun reaches it
};

/// Knows what stands in a scenery and where its lamps are. Corners of meshes keep their answers; who moves asks anew where it is.
class Baked {
public:
    explicit Baked(const Scenery& scene);

    /// The light on a surface that faces `normal`.
    Lit On(glm::vec3 at, glm::vec3 normal) const;
    /// The light around somebody who stands there. It changes evenly as they walk.
    Lit Around(glm::vec3 at) const;
    /// For all corners of a mesh.
    std::vector<Lit> On(const Mesh& mesh) const;

private:
    /// How much of a cube is filled. Three grids of them, each twice as coarse as the one before, make long ways short.
    struct Cubes {
        float Filled(glm::vec3 at) const;

        float size;
        glm::ivec3 count;
        std::vector<uint8_t> filled;
    };

    static Cubes Fill(const Scenery& scene, float size);
    float Passes(glm::vec3 from, glm::vec3 way, int steps) const;
    glm::vec3 Lamps(glm::vec3 at, glm::vec3 normal, const std::vector<Glow>& lamps) const;
    std::vector<Glow> LampsNear(glm::vec3 at, float radius) const;
    Lit On(glm::vec3 at, glm::vec3 normal, const std::vector<Glow>& lamps) const;
    const Lit& Probe(glm::ivec3 place) const;

    std::vector<Cubes> cubes_;
    std::vector<Glow> lamps_, pools_;
    glm::vec3 sunWay_;
    mutable std::unordered_map<uint32_t, Lit> probes_; // one a metre, where somebody was
};

}
