#include "platform/film/movie.h"

#include "platform/film/ffmpeg.h"

#include <functional>
#include <utility>

namespace {

constexpr size_t ahead = 6; // the number of pictures that are decoded in advance
constexpr int soundRate = 44'100, channels = 2;
constexpr size_t longestSound = 300 * soundRate * channels; // in samples
constexpr int mostPoints = 1920 * 1920;

template <class T, auto close>
struct Closer {
    void operator()(T* what) const { (Ffmpeg::Get().*close)(&what); }
};
using Format = std::unique_ptr<AVFormatContext, Closer<AVFormatContext, &Ffmpeg::avformat_close_input>>;
using Codec = std::unique_ptr<AVCodecContext, Closer<AVCodecContext, &Ffmpeg::avcodec_free_context>>;
using Packet = std::unique_ptr<AVPacket, Closer<AVPacket, &Ffmpeg::av_packet_free>>;
using Frame = std::unique_ptr<AVFrame, Closer<AVFrame, &Ffmpeg::av_frame_free>>;
using Resampler = std::unique_ptr<SwrContext, Closer<SwrContext, &Ffmpeg::swr_free>>;

void Check(int result, const char* what)
{
    if (result >= 0)
        return;
    char text[AV_ERROR_MAX_STRING_SIZE] {};
    Ffmpeg::Get().av_strerror(result, text, sizeof text);
    throw std::runtime_error(fmt::format("{}: {}", what, text));
}

/// Calls `open` with options that allow only a few decoders. Films come from servers, and a hole in any decoder of FFmpeg would be open to
/// them. The game's own films need VP9 and Opus.
template <class Open>
int WithFewDecoders(Open open)
{
    AVDictionary* options = nullptr;
    Ffmpeg::Get().av_dict_set(&options, "codec_whitelist", "vp9,h264,opus,libopus,aac", 0);
    const int result = open(&options);
    Ffmpeg::Get().av_dict_free(&options); // the call leaves in it what it didn't know
    return result;
}

}

/// Decodes one stream of a film, either its pictures or its sound.
class Movie::Reader {
public:
    // Opens the film and a decoder for the stream of this kind. If there is no such stream, HasStream returns false.
    Reader(const std::filesystem::path& file, AVMediaType kind)
    {
        AVFormatContext* opened = nullptr;
        // films come from servers, and files of other formats could make this read other files
        const AVInputFormat* only = Ffmpeg::Get().av_find_input_format("mp4");
        const auto open = [&](AVDictionary** options) {
            return Ffmpeg::Get().avformat_open_input(&opened, ("file:" + file.string()).c_str(), only, options);
        };
        Check(WithFewDecoders(open), "opening the film");
        format.reset(opened);
        Check(Ffmpeg::Get().avformat_find_stream_info(opened, nullptr), "looking for its streams");
        const AVCodec* decoder = nullptr;
        index_ = Ffmpeg::Get().av_find_best_stream(opened, kind, /*wanted_stream_nb=*/-1, /*related_stream=*/-1, &decoder, /*flags=*/0);
        if (index_ < 0)
            return;
        codec.reset(Ffmpeg::Get().avcodec_alloc_context3(decoder));
        Check(Ffmpeg::Get().avcodec_parameters_to_context(codec.get(), Stream().codecpar), "reading a stream's settings");
        codec->max_pixels = mostPoints; // limits the memory, because the decoder keeps up to 17 pictures
        const auto start = [&](AVDictionary** options) { return Ffmpeg::Get().avcodec_open2(codec.get(), decoder, options); };
        Check(WithFewDecoders(start), "opening a decoder");
    }

    bool HasStream() const { return bool(codec); }
    AVStream& Stream() const { return *format->streams[index_]; }
    double Time(const AVFrame& frame) const { return double(frame.best_effort_timestamp) * av_q2d(Stream().time_base); }

    /// Decodes the next frame. Returns null at the end.
    const AVFrame* Next()
    {
        while (true) {
            const int result = Ffmpeg::Get().avcodec_receive_frame(codec.get(), frame_.get());
            if (result == 0)
                return frame_.get();
            if (result == AVERROR_EOF)
                return nullptr;
            if (result != AVERROR(EAGAIN))
                Check(result, "decoding");
            Feed();
        }
    }

    void Rewind()
    {
        Check(Ffmpeg::Get().av_seek_frame(format.get(), index_, 0, AVSEEK_FLAG_BACKWARD), "going back to the beginning");
        Ffmpeg::Get().avcodec_flush_buffers(codec.get());
    }

    Format format;
    Codec codec;

private:
    // Passes the next packet of this stream to the decoder, or the news that there are no more.
    void Feed()
    {
        while (Ffmpeg::Get().av_read_frame(format.get(), packet_.get()) >= 0) {
            const bool isOurs = packet_->stream_index == index_;
            const int result = isOurs ? Ffmpeg::Get().avcodec_send_packet(codec.get(), packet_.get()) : 0;
            Ffmpeg::Get().av_packet_unref(packet_.get());
            if (isOurs && result != AVERROR_INVALIDDATA) // damaged packets are skipped
                return Check(result, "decoding");
        }
        Ffmpeg::Get().avcodec_send_packet(codec.get(), nullptr); // null tells the decoder that the film ends here
    }

    int index_ = -1;
    Packet packet_ { Ffmpeg::Get().av_packet_alloc() };
    Frame frame_ { Ffmpeg::Get().av_frame_alloc() };
};

namespace {

/// Appends the lowest `bytes` bytes of a number, beginning with the lowest.
void Append(std::string& to, uint32_t number, int bytes)
{
    for (int i = 0; i < bytes; ++i)
        to += char(number >> 8 * i);
}

/// Returns the samples as a WAV file.
std::string WaveFile(const std::vector<int16_t>& samples)
{
    const auto size = uint32_t(samples.size() * 2);
    std::string wave = "RIFF";
    Append(wave, 36 + size, 4); // the length of everything after this number
    wave += "WAVEfmt ";
    Append(wave, 16, 4); // the length of the format description
    Append(wave, 1, 2); // format 1: uncompressed samples
    Append(wave, channels, 2);
    Append(wave, soundRate, 4);
    Append(wave, soundRate * channels * 2, 4); // bytes in a second
    Append(wave, channels * 2, 2); // bytes for one moment
    Append(wave, 16, 2); // bits in a sample
    wave += "data";
    Append(wave, size, 4);
    return wave.append(reinterpret_cast<const char*>(samples.data()), size);
}

/// Converts the whole sound to 16-bit stereo samples. `next` returns the next decoded frame, or null at the end.
std::vector<int16_t> Resampled(AVCodecContext& codec, const std::function<const AVFrame*()>& next)
{
    AVChannelLayout stereo = AV_CHANNEL_LAYOUT_STEREO;
    if (codec.sample_rate < 8000) // so low a rate would make the converted sound too large for the memory
        throw std::runtime_error(fmt::format("its sound has {} samples a second", codec.sample_rate));
    SwrContext* made = nullptr;
    Check(Ffmpeg::Get().swr_alloc_set_opts2(
              &made, &stereo, AV_SAMPLE_FMT_S16, soundRate, &codec.ch_layout, codec.sample_fmt, codec.sample_rate, 0, nullptr),
        "preparing the sound");
    const Resampler resampler(made);
    Check(Ffmpeg::Get().swr_init(made), "preparing the sound");
    std::vector<int16_t> samples;
    for (const AVFrame* frame = next(); samples.size() < longestSound; frame = next()) {
        const int room = Ffmpeg::Get().swr_get_out_samples(made, frame ? frame->nb_samples : 0);
        const size_t before = samples.size();
        samples.resize(before + size_t(std::max(0, room)) * channels);
        auto* to = reinterpret_cast<uint8_t*>(samples.data() + before);
        const int count = Ffmpeg::Get().swr_convert(
            made, &to, room, frame ? const_cast<const uint8_t**>(frame->extended_data) : nullptr, frame ? frame->nb_samples : 0);
        Check(count, "converting the sound");
        samples.resize(before + size_t(count) * channels);
        if (!frame)
            break;
    }
    return samples;
}

/// Converts a frame to points of red, green, blue and alpha. Throws if the frame is too large.
Movie::Picture Converted(const AVFrame& frame, double time)
{
    if (frame.width <= 0 || frame.height <= 0 || frame.width > mostPoints / frame.height)
        throw std::runtime_error(fmt::format("its pictures have {} by {} points", frame.width, frame.height));
    Movie::Picture picture { time, frame.width, frame.height, std::vector<uint8_t>(size_t(frame.width) * size_t(frame.height) * 4) };
    SwsContext* converter = Ffmpeg::Get().sws_getContext(frame.width, frame.height, AVPixelFormat(frame.format), frame.width, frame.height,
        AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr);
    if (!converter)
        throw std::runtime_error("its pictures have an unknown format");
    uint8_t* to[] { picture.points.data() };
    const int row[] { frame.width * 4 };
    Ffmpeg::Get().sws_scale(converter, frame.data, frame.linesize, 0, frame.height, to, row);
    Ffmpeg::Get().sws_freeContext(converter);
    return picture;
}

}

Movie::Movie(std::filesystem::path file)
    : file_(std::move(file))
    , thread_([this] { Run(); })
{
}

Movie::~Movie()
{
    {
        const std::lock_guard lock(mutex_);
        isEnding_ = true;
    }
    changed_.notify_all();
    thread_.join();
}

Movie::State Movie::Now() const
{
    const std::lock_guard lock(mutex_);
    return state_;
}

std::string Movie::Error() const
{
    const std::lock_guard lock(mutex_);
    return error_;
}

/// The function of the film's own thread: decodes the whole sound, and then the pictures as often as the film begins again.
void Movie::Run()
try {
    Ffmpeg::Get().av_log_set_level(AV_LOG_QUIET);
    if (Reader speech(file_, AVMEDIA_TYPE_AUDIO); speech.HasStream())
        sound_ = std::make_shared<const std::string>(WaveFile(Resampled(*speech.codec, [&] { return speech.Next(); })));
    Reader reader(file_, AVMEDIA_TYPE_VIDEO);
    if (!reader.HasStream())
        throw std::runtime_error("it has no pictures");
    length_ = std::max(0., double(reader.format->duration) / AV_TIME_BASE);
    while (Show(reader))
        reader.Rewind();
} catch (const std::exception& error) {
    const std::lock_guard lock(mutex_);
    state_ = State::Failed;
    error_ = error.what();
}

/// Decodes all pictures up to the end, or until At asks for an earlier time. Returns true to begin again, and false when the film is
/// closed.
bool Movie::Show(Reader& reader)
{
    while (const AVFrame* frame = reader.Next()) {
        Picture picture = Converted(*frame, reader.Time(*frame));
        {
            const std::lock_guard lock(mutex_);
            if (!beginsAnew_)
                next_.push_back(std::move(picture));
            state_ = State::Ready;
        }
        if (!Wait())
            break;
    }
    std::unique_lock lock(mutex_);
    if (state_ != State::Ready)
        throw std::runtime_error("it has no pictures");
    changed_.wait(lock, [this] { return isEnding_ || beginsAnew_; });
    beginsAnew_ = false;
    return !isEnding_;
}

/// Waits until there is room for the next picture. Returns false if the film was closed or shall begin again.
bool Movie::Wait()
{
    std::unique_lock lock(mutex_);
    changed_.wait(lock, [this] { return isEnding_ || beginsAnew_ || next_.size() < ahead; });
    return !isEnding_ && !beginsAnew_;
}

const Movie::Picture* Movie::At(double seconds)
{
    {
        const std::lock_guard lock(mutex_);
        if (seconds < std::exchange(asked_, seconds)) {
            next_.clear();
            beginsAnew_ = true;
        }
        while (!next_.empty() && !beginsAnew_ && (next_.front().time <= seconds || shown_.points.empty())) {
            shown_ = std::move(next_.front());
            next_.pop_front();
        }
    }
    changed_.notify_all();
    return shown_.points.empty() ? nullptr : &shown_;
}
