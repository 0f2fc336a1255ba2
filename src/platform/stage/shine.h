#pragma once

#include "platform/stage/program.h"
#include "platform/stage/stage.h"

namespace stage {

/// Lets bright things shine over their edges: what is bright is taken from the picture, blurred at a quarter of its
/// size, and added again.
class Shine {
public:
    Shine();
    ~Shine();
    Shine(const Shine&) = delete;
    Shine& operator=(const Shine&) = delete;

    /// Adds it to a picture of that size, which `target` draws into.
    void Add(GLuint picture, GLuint target, int width, int height);

private:
    void Fit(int width, int height);
    void Forget();
    void Draw(Program& program, GLuint from, GLuint to, glm::vec2 step);

    Program bright_, blur_, add_;
    GLuint empty_ = 0;
    GLuint pictures_[2] {}, targets_[2] {};
    int width_ = 0, height_ = 0; // of the small pictures
};

/// Copies a picture into a target of that size and smears it.
class Smearing {
public:
    Smearing();
    ~Smearing() { glDeleteVertexArrays(1, &empty_); }
    Smearing(const Smearing&) = delete;
    Smearing& operator=(const Smearing&) = delete;

    void Draw(GLuint picture, GLuint target, int width, int height, const Smear& smear);

private:
    Program program_;
    GLuint empty_ = 0;
};

}
