#pragma once

#include "platform/stage/scenery.h"

#include <unordered_map>

/// Light that is computed once, when a place is opened, instead of in each frame.
namespace stage {

/// The light at one vertex of a mesh, as factors for the colours of the sun and the sky, and the light of lamps.
struct alignas(4) Lit {
    uint8_t lamps[3] { 0, 0, 0 }; // light of lamps and windows; 255 is twice the full colour
    uint8_t open = 255; // visible share of the sky
    uint8_t sun = 255; // share of the sunlight that isn't blocked
};

/// Computes the light in a scenery from its lamps and from what blocks the light. Meshes that don't move store the results; for moving
/// figures, the light is queried in each frame.
class Baked {
public:
    explicit Baked(const Scenery& scene);

    /// Returns the light on a surface at `at` that faces `normal`.
    Lit On(glm::vec3 at, glm::vec3 normal) const;
    /// Returns the light for a figure that stands at `at`. It changes gradually as the figure walks.
    Lit Around(glm::vec3 at) const;
    /// Returns the light for each vertex of a mesh.
    std::vector<Lit> On(const Mesh& mesh) const;

private:
    /// A grid of cubes, each with the share of light that it blocks. There are three grids, each twice as coarse as the one before, so that
    /// long distances take few steps.
    struct Cubes {
        /// Returns the share of the light that the cube at this point blocks. Outside the grid, nothing blocks it.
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
    mutable std::unordered_map<uint32_t, Lit> probes_; // cache for Around: the light at points one metre apart
};

}
