#pragma once

#include <dlfcn.h>
#include <fmt/format.h>

#include <stdexcept>

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

/// The functions of FFmpeg that films need. They are loaded when the first film is opened, because FFmpeg depends on 75 other libraries.
/// Loading these takes as long as the rest of a program's start, and most programs, such as battle servers, never show a film.
class Ffmpeg {
public:
    /// Throws when a library is missing.
    static const Ffmpeg& Get()
    {
        static const Ffmpeg loaded;
        return loaded;
    }

private:
    class Library {
    public:
        Library(const char* name, int version)
            : handle_(dlopen(fmt::format("lib{}.so.{}", name, version).c_str(), RTLD_LAZY))
        {
            if (!handle_)
                throw std::runtime_error(dlerror());
        }
        template <class Function>
        Function Find(const char* name) const
        {
            void* const found = dlsym(handle_, name);
            return found ? reinterpret_cast<Function>(found) : throw std::runtime_error(dlerror());
        }

    private:
        void* handle_; // never closed, because threads of the libraries may outlive a film
    };
    Library util_ { "avutil", LIBAVUTIL_VERSION_MAJOR }, codec_ { "avcodec", LIBAVCODEC_VERSION_MAJOR },
        format_ { "avformat", LIBAVFORMAT_VERSION_MAJOR }, resample_ { "swresample", LIBSWRESAMPLE_VERSION_MAJOR },
        scale_ { "swscale", LIBSWSCALE_VERSION_MAJOR };

public:
    // Declares a member for a function of FFmpeg, with the same name and type, and loads it.
#define FROM(library, function) decltype(&::function) function = library.Find<decltype(&::function)>(#function)
    FROM(util_, av_dict_free);
    FROM(util_, av_dict_set);
    FROM(util_, av_frame_alloc);
    FROM(util_, av_frame_free);
    FROM(util_, av_log_set_level);
    FROM(util_, av_strerror);
    FROM(codec_, av_packet_alloc);
    FROM(codec_, av_packet_free);
    FROM(codec_, av_packet_unref);
    FROM(codec_, avcodec_alloc_context3);
    FROM(codec_, avcodec_flush_buffers);
    FROM(codec_, avcodec_free_context);
    FROM(codec_, avcodec_open2);
    FROM(codec_, avcodec_parameters_to_context);
    FROM(codec_, avcodec_receive_frame);
    FROM(codec_, avcodec_send_packet);
    FROM(format_, av_find_best_stream);
    FROM(format_, av_find_input_format);
    FROM(format_, av_read_frame);
    FROM(format_, av_seek_frame);
    FROM(format_, avformat_close_input);
    FROM(format_, avformat_find_stream_info);
    FROM(format_, avformat_open_input);
    FROM(resample_, swr_alloc_set_opts2);
    FROM(resample_, swr_convert);
    FROM(resample_, swr_free);
    FROM(resample_, swr_get_out_samples);
    FROM(resample_, swr_init);
    FROM(scale_, sws_freeContext);
    FROM(scale_, sws_getContext);
    FROM(scale_, sws_scale);
#undef FROM
};
