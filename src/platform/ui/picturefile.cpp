#include "canvas.h"

#include <SDL_image.h>
#include <fmt/format.h>

#include <algorithm>
#include <memory>
#include <stdexcept>

namespace theme {

namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

Surface Decoded(std::string_view bytes)
{
    const Surface read(IMG_Load_RW(SDL_RWFromConstMem(bytes.data(), int(bytes.size())), 1), SDL_FreeSurface);
    Surface plain(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_ARGB8888, 0) : nullptr, SDL_FreeSurface);
    if (!plain)
        throw std::runtime_error(IMG_GetError());
    return plain;
}

/// The mean of the points that one of the canvas covers; weighted, or clear ones would leave dark edges.
Color Mean(const SDL_Surface& from, float left, float top, float step)
{
    const int x0 = std::clamp(int(left), 0, from.w - 1), x1 = std::clamp(int(left + step), x0 + 1, from.w);
    const int y0 = std::clamp(int(top), 0, from.h - 1), y1 = std::clamp(int(top + step), y0 + 1, from.h);
    Color sum { 0, 0, 0, 0 };
    for (int y = y0; y < y1; ++y) {
        const auto* row = reinterpret_cast<const uint32_t*>(static_cast<const uint8_t*>(from.pixels) + y * from.pitch);
        for (int x = x0; x < x1; ++x) {
            const float a = float(row[x] >> 24) / 255;
            sum = sum + Color { float(row[x] >> 16 & 255) * a / 255, float(row[x] >> 8 & 255) * a / 255, float(row[x] & 255) * a / 255, a };
        }
    }
    if (sum.a == 0)
        return sum;
    return { sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / float((x1 - x0) * (y1 - y0)) };
}

}

Canvas PaintFile(std::string_view bytes, int width, int height, Fit fit)
{
    const Surface picture = Decoded(bytes);
    const float across = float(picture->w) / float(width), down = float(picture->h) / float(height);
    const float step = fit == Fit::Inside ? std::max(across, down) : std::min(across, down);
    const float left = (float(picture->w) - step * float(width)) / 2, top = (float(picture->h) - step * float(height)) / 2;
    Canvas canvas(width, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const float fromX = left + float(x) * step, fromY = top + float(y) * step;
            if (fromX > -step && fromY > -step && fromX < float(picture->w) && fromY < float(picture->h))
                canvas.At(x, y) = Mean(*picture, fromX, fromY, step);
        }
    }
    return canvas;
}

}
