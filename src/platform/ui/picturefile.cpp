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

/// The part of a row or column of pixels from which one pixel of the scaled picture is made.
struct Span {
    Span(float middle, float size, int length)
        : isInside(middle > 0 && middle < float(length))
        , from(middle - size / 2)
        , to(middle + size / 2)
        , first(std::max(0, int(std::floor(from))))
        , end(std::min(length, int(std::ceil(to))))
        , covered(std::min(to, float(length)) - std::max(from, 0.f))
    {
    }

    /// Returns the share of the pixel from `at` to `at + 1` that lies inside.
    float Share(int at) const { return std::max(0.f, std::min(to, float(at + 1)) - std::max(from, float(at))); }

    bool isInside; // whether the middle lies on the picture
    float from, to;
    int first, end; // the pixels that it covers, at least in part
    float covered; // the length that lies on the picture
};

/// Returns the mean colour of a square. Colours are weighted by their opacity; otherwise transparent pixels would cause dark edges. Even a
/// square of one pixel's size may cover parts of four pixels, which makes enlarged pictures smooth.
Color Mean(const SDL_Surface& from, const Span& across, const Span& down)
{
    Color sum { 0, 0, 0, 0 };
    for (int y = down.first; y < down.end; ++y) {
        const auto* row = reinterpret_cast<const uint32_t*>(static_cast<const uint8_t*>(from.pixels) + y * from.pitch);
        const float share = down.Share(y);
        for (int x = across.first; x < across.end; ++x) {
            const float a = float(row[x] >> 24) / 255 * across.Share(x) * share;
            sum = sum + Color { float(row[x] >> 16 & 255) * a / 255, float(row[x] >> 8 & 255) * a / 255, float(row[x] & 255) * a / 255, a };
        }
    }
    return sum.a == 0 ? sum : Color { sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a / (across.covered * down.covered) };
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
    std::vector<Span> columns;
    for (int x = 0; x < width; ++x)
        columns.emplace_back(left + (float(x) + .5f) * step, std::max(step, 1.f), picture->w);
    EachRow(width, 0, height, [&](int y) {
        const Span row(top + (float(y) + .5f) * step, std::max(step, 1.f), picture->h);
        for (int x = 0; x < width; ++x)
            if (columns[size_t(x)].isInside && row.isInside)
                canvas.At(x, y) = Mean(*picture, columns[size_t(x)], row);
    });
    return canvas;
}

}
