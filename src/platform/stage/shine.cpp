#include "platform/stage/shine.h"

namespace stage {

namespace {

// One triangle that covers the whole target.
const char* vertex = R"(
out vec2 at;
void main() {
    at = vec2(gl_VertexID == 1 ? 2. : 0., gl_VertexID == 2 ? 2. : 0.);
    gl_Position = vec4(at * 2. - 1., 0., 1.);
}
)";

/// Makes the picture smaller, and keeps only its bright parts.
const char* bright = R"(
uniform sampler2D picture;
uniform vec2 pace;
in vec2 at;
out vec4 color;
void main() {
    vec3 c = vec3(0);
    for (int i = 0; i < 4; ++i)
        c += texture(picture, at + pace * (vec2(i & 1, i >> 1) - .5)).rgb * .25;
    float light = dot(c, vec3(.3, .59, .11));
    color = vec4(c * smoothstep(.80, 1., light), 1);
}
)";

/// Blurs the picture in the direction of `pace`.
const char* blur = R"(
uniform sampler2D picture;
uniform vec2 pace;
in vec2 at;
out vec4 color;
void main() {
    vec3 c = texture(picture, at).rgb * .20;
    for (float i = 1.; i < 5.; ++i)
        c += (texture(picture, at + pace * i * 1.6).rgb + texture(picture, at - pace * i * 1.6).rgb) * (.17 - .034 * i);
    color = vec4(c, 1);
}
)";

/// Adds the blurred picture to the original one.
const char* add = R"(
uniform sampler2D picture;
in vec2 at;
out vec4 color;
void main() { color = vec4(texture(picture, at).rgb * .6, 1); }
)";

/// Blurs the picture away from a point, and applies a tone.
const char* smeared = R"(
uniform sampler2D picture;
uniform vec2 center, amount; // amount: blur factor, and radius of the sharp part
uniform vec4 tone; // a colour that the picture is multiplied with, and how grey it becomes
in vec2 at;
out vec4 color;
void main() {
    vec2 way = at - center;
    float far = length(way);
    vec2 pace = way / max(far, .0001) * max(far - amount.y, 0.) * amount.x;
    vec3 c = vec3(0);
    for (float i = 0.; i < 8.; ++i)
        c += texture(picture, at - pace * i).rgb * .125;
    color = vec4(mix(c, vec3(dot(c, vec3(.3, .59, .11))), tone.a) * tone.rgb, 1);
}
)";

// Enlarges a picture. Edges are blurred only along their direction, so that they have no steps but stay sharp.
const char* enlarged = R"(
uniform sampler2D picture;
uniform vec2 pace; // distance between two pixels of the smaller picture
in vec2 at;
out vec4 color;
vec3 seen(vec2 place) { return texture(picture, place).rgb; }
float grey(vec2 place) { return dot(seen(place), vec3(.3, .59, .11)); }
void main() {
    // The direction belongs to a pixel of the smaller picture. Between two of them it could turn round, and thin lines would become dots.
    vec2 middle = (floor(at / pace) + .5) * pace;
    vec4 around = vec4(grey(middle - pace), grey(middle + vec2(pace.x, -pace.y)), grey(middle + vec2(-pace.x, pace.y)), grey(middle + pace));
    vec2 edge = vec2(around.z + around.w - around.x - around.y, around.x + around.z - around.y - around.w);
    float own = grey(middle);
    float darkest = min(own, min(min(around.x, around.y), min(around.z, around.w)));
    float brightest = max(own, max(max(around.x, around.y), max(around.z, around.w)));
    edge *= pace / (brightest - darkest + .02); // at most two pixels, and nothing on a thin line, which has no direction
    color = vec4((seen(at + edge / 6.) + seen(at - edge / 6.) + seen(at + edge * .5) + seen(at - edge * .5)) * .25, 1);
}
)";

}

Shine::Shine()
    : bright_("", vertex, bright)
    , blur_("", vertex, blur)
    , add_("", vertex, add)
{
    glGenVertexArrays(1, &empty_);
}

Shine::~Shine()
{
    Forget();
    glDeleteVertexArrays(1, &empty_);
}

void Shine::Forget()
{
    glDeleteFramebuffers(2, targets_);
    glDeleteTextures(2, pictures_);
}

/// Creates the two reduced pictures again if their size has changed.
void Shine::Fit(int width, int height)
{
    if (width == width_ && height == height_)
        return;
    Forget();
    width_ = width;
    height_ = height;
    glGenTextures(2, pictures_);
    glGenFramebuffers(2, targets_);
    for (int i = 0; i < 2; ++i) {
        MakePicture(pictures_[i], width, height);
        glBindFramebuffer(GL_FRAMEBUFFER, targets_[i]);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, pictures_[i], 0);
    }
}

/// Draws a picture into a framebuffer with this program.
void Shine::Draw(Program& program, GLuint from, GLuint to, glm::vec2 step)
{
    program.Use();
    program.Set("pace", step);
    glBindTexture(GL_TEXTURE_2D, from);
    glBindFramebuffer(GL_FRAMEBUFFER, to);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

void Shine::Add(GLuint picture, GLuint target, int width, int height)
{
    Fit(std::max(1, width / 4), std::max(1, height / 4));
    glDisable(GL_DEPTH_TEST);
    glBindVertexArray(empty_);
    glViewport(0, 0, width_, height_);
    const glm::vec2 step(1.f / float(width_), 1.f / float(height_));
    Draw(bright_, picture, targets_[0], step * .5f);
    Draw(blur_, pictures_[0], targets_[1], { step.x, 0 });
    Draw(blur_, pictures_[1], targets_[0], { 0, step.y });
    glViewport(0, 0, width, height);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE);
    Draw(add_, pictures_[0], target, {});
    glDisable(GL_BLEND);
    glEnable(GL_DEPTH_TEST);
}

Smearing::Smearing()
    : smeared_("", vertex, smeared)
    , enlarged_("", vertex, enlarged)
{
    glGenVertexArrays(1, &empty_);
}

void Smearing::Draw(GLuint picture, GLuint target, int width, int height, const Smear& smear, const Tone& tone)
{
    smeared_.Use();
    smeared_.Set("center", smear.center);
    smeared_.Set("amount", glm::vec2(smear.factor, smear.hole));
    smeared_.Set("tone", glm::vec4(tone.color, tone.grey));
    Fill(picture, target, width, height);
}

void Smearing::Enlarge(GLuint picture, GLuint target, int width, int height, float scale)
{
    enlarged_.Use();
    enlarged_.Set("pace", 1.f / glm::floor(glm::vec2(width, height) * scale)); // the smaller picture has whole pixels
    Fill(picture, target, width, height);
}

/// Draws a picture over the whole target, with the program that is in use.
void Smearing::Fill(GLuint picture, GLuint target, int width, int height)
{
    glDisable(GL_DEPTH_TEST);
    glBindVertexArray(empty_);
    glViewport(0, 0, width, height);
    glBindTexture(GL_TEXTURE_2D, picture);
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glEnable(GL_DEPTH_TEST);
}

}
