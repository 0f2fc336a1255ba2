#pragma once

#include "platform/stage/program.h"
#include "platform/stage/stage.h"

namespace stage {

/// A bloom effect: bright parts of the picture are blurred at a quarter of its size and added to it.
class Shine {
public:
    Shine();
    ~Shine();
    Shine(const Shine&) = delete;
    Shine& operator=(const Shine&) = delete;

    /// Adds the effect to a picture of this size. `target` is the framebuffer that contains the picture.
    void Add(GLuint picture, GLuint target, int width, int height);

private:
    void Fit(int width, int height);
    void Forget();
    void Draw(Program& program, GLuint from, GLuint to, glm::vec2 step);

    Program bright_, blur_, add_;
    GLuint empty_ = 0;
    GLuint pictures_[2] {}, targets_[2] {};
    int width_ = 0, height_ = 0; // size of the reduced pictures
};

/// Copies a picture into a framebuffer of that size with a radial blur and a tone.
class Smearing {
public:
    Smearing();
    ~Smearing() { glDeleteVertexArrays(1, &empty_); }
    Smearing(const Smearing&) = delete;
    Smearing& operator=(const Smearing&) = delete;

    void Draw(GLuint picture, GLuint target, int width, int height, const Smear& smear, const Tone& tone);
    /// Copies a picture that is smaller than the target by the factor `scale`, and smooths its edges.
    void Enlarge(GLuint picture, GLuint target, int width, int height, float scale);

private:
    void Fill(GLuint picture, GLuint target, int width, int height);

    Program smeared_, enlarged_;
    GLuint empty_ = 0;
};

}
