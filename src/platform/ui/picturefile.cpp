#include "platform/ui/canvas.h"

#include <SDL_image.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>

namespace theme {

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

/// Decodes a picture file. Pictures come from servers, so only the formats that packs use are accepted; anything else would reach the
/// library's decoders for rare formats.
Surface Decoded(std::string_view bytes)
{
    const std::unique_ptr<SDL_RWops, decltype(&SDL_FreeRW)> file(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), SDL_FreeRW);
    const Surface read(IMG_isPNG(file.get()) ? IMG_LoadPNG_RW(file.get()) : IMG_LoadJPG_RW(file.get()), SDL_FreeSurface);
    Surface plain(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_ARGB8888, 0) : nullptr, SDL_FreeSurface);
    if (!plain)
        throw std::runtime_error(IMG_GetError());
    return plain;
}

/// Returns the share of the pixel from `at` to `at + 1` that lies between two positions.
float Share(int at, float from, float to) { return std::max(0.f, std::min(to, float(at + 1)) - std::max(from, float(at))); }

/// Returns the mean colour of a square. Colours are weighted by their opacity; otherwise transparent pixels would cause dark edges. Even a
/// square of one pixel's size may cover parts of four pixels, which makes enlarged pictures smooth.
Color Mean(const SDL_Surface& from, float middleX, float middleY, float size)
{
    const float left = middleX - size / 2, right = middleX + size / 2, top = middleY - size / 2, bottom = middleY + size / 2;
    Color sum { 0, 0, 0, 0 };
    for (int y = std::max(0, int(std::floor(top))); y < std::min(from.h, int(std::ceil(bottom))); ++y) {
        const auto* row = reinterpret_cast<const uint32_t*>(static_cast<const uint8_t*>(from.pixels) + y * from.pitch);
        for (int x = std::max(0, int(std::floor(left))); x < std::min(from.w, int(std::ceil(right))); ++x) {
            const float a = float(row[x] >> 24) / 255 * Share(x, left, right) * Share(y, top, bottom);
            sum = sum + Color { float(row[x] >> 16 & 255) * a / 255, float(row[x] >> 8 & 255) * a / 255, float(row[x] & 255) * a / 255, a };
        }
    }
    if (sum.a == 0)
        return sum;
    const float across = std::min(right, float(from.w)) - std::max(left, 0.f), down = std::min(bottom, float(from.h)) - std::max(top, 0.f);
    return { sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / (across * down) };
}

}

/// Paints a picture file, scaled to this size.
Canvas PaintFile(std::string_view bytes, int width, int height, Fit fit)
{
    const Surface picture = Decoded(bytes);
    const float across = float(picture->w) / float(width), down = float(picture->h) / float(height);
    const float step = fit == Fit::Inside ? std::max(across, down) : std::min(across, down);
    const float left = (float(picture->w) - step * float(width)) / 2, top = (float(picture->h) - step * float(height)) / 2;
    Canvas canvas(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const float fromX = left + (float(x) + .5f) * step, fromY = top + (float(y) + .5f) * step;
            if (fromX > 0 && fromY > 0 && fromX < float(picture->w) && fromY < float(picture->h))
                canvas.At(x, y) = Mean(*picture, fromX, fromY, std::max(step, 1.f));
        }
    }
    return canvas;
}

}
