#include "tools/music/vorbis.h"

#include <vorbis/vorbisenc.h>

#include <algorithm>
#include <array>
#include <stdexcept>

namespace music {

namespace {

/// An encoder and the file that it writes.
class Encoder {
public:
    explicit Encoder(int rate)
    {
        vorbis_info_init(&info_);
        vorbis_comment_init(&comment_);
        if (vorbis_encode_init_vbr(&info_, /*channels=*/2, rate, 0.2f) != 0) // some 80 kbit/s
            throw std::runtime_error("can't compress music");
        vorbis_analysis_init(&state_, &info_);
        vorbis_block_init(&state_, &block_);
        ogg_stream_init(&stream_, /*serialno=*/1);
        std::array<ogg_packet, 3> heads;
        vorbis_analysis_headerout(&state_, &comment_, &heads[0], &heads[1], &heads[2]);
        for (ogg_packet& head : heads)
            ogg_stream_packetin(&stream_, &head);
        Flush();
    }
    ~Encoder()
    {
        ogg_stream_clear(&stream_);
        vorbis_block_clear(&block_);
        vorbis_dsp_clear(&state_);
        vorbis_comment_clear(&comment_);
        vorbis_info_clear(&info_);
    }
    Encoder(const Encoder&) = delete;

    // Adds `count` samples of both channels. 0 ends the file.
    void Add(const float* samples, size_t count)
    {
        float** to = count == 0 ? nullptr : vorbis_analysis_buffer(&state_, int(count));
        for (size_t i = 0; i < count * 2; ++i)
            to[i % 2][i / 2] = samples[i];
        vorbis_analysis_wrote(&state_, int(count));
        while (vorbis_analysis_blockout(&state_, &block_) == 1) {
            vorbis_analysis(&block_, nullptr);
            vorbis_bitrate_addblock(&block_);
            for (ogg_packet packet; vorbis_bitrate_flushpacket(&state_, &packet) == 1;)
                ogg_stream_packetin(&stream_, &packet);
            while (ogg_stream_pageout(&stream_, &page_))
                Store();
        }
    }

    void Flush()
    {
        while (ogg_stream_flush(&stream_, &page_))
            Store();
    }

    std::string file;

private:
    void Store()
    {
        file.append(reinterpret_cast<const char*>(page_.header), size_t(page_.header_len));
        file.append(reinterpret_cast<const char*>(page_.body), size_t(page_.body_len));
    }

    vorbis_info info_;
    vorbis_comment comment_;
    vorbis_dsp_state state_;
    vorbis_block block_;
    ogg_stream_state stream_;
    ogg_page page_;
};

}

std::string Compress(const std::vector<float>& samples, int rate)
{
    Encoder encoder(rate);
    constexpr size_t step = 4096;
    for (size_t at = 0; at < samples.size(); at += step * 2)
        encoder.Add(samples.data() + at, std::min(step * 2, samples.size() - at) / 2);
    encoder.Add(nullptr, 0); // ends the stream
    encoder.Flush();
    return std::move(encoder.file);
}

}
