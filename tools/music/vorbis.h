#pragma once

#include <string>
#include <vector>

namespace music {

/// Returns an Ogg Vorbis file of these samples, in which left and right are interleaved.
std::string Compress(const std::vector<float>& samples, int rate);

}
