// A module of its own: the libraries for films need some seventy others, which the game loads with the first film only.
#include "engine/video/media_file.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include <algorithm>
#include <cmath>
#include <deque>
#include <stdexcept>
#include <thread>

namespace engine {

namespace {

// These library functions take the address of a pointer and set it to null, so they get the
// address of the local copy.
template <auto Free>
struct Freer {
    template <class T>
    void operator()(T* thing) const {
        Free(&thing);
    }
};
using Container = std::unique_ptr<AVFormatContext, Freer<avformat_close_input>>;
using Codec = std::unique_ptr<AVCodecContext, Freer<avcodec_free_context>>;
using Packet = std::unique_ptr<AVPacket, Freer<av_packet_free>>;
using Frame = std::unique_ptr<AVFrame, Freer<av_frame_free>>;
using Resampler = std::unique_ptr<SwrContext, Freer<swr_free>>;
struct ScalerFreer {
    void operator()(SwsContext* scaler) const { sws_freeContext(scaler); }
};

// A null `codec` marks a track that can't be used; its `stream` may be set all the same.
struct Track {
    AVStream* stream = nullptr;
    Codec codec;
    /// Read while the other track was wanted.
    std::deque<Packet> packets;
    bool isDrained = false;
};

Container Open(const std::string& path, const std::atomic<bool>& isEnding) {
    av_log_set_level(AV_LOG_QUIET);
    // Allocated by hand so that the callback is in place before opening starts. It keeps the
    // address of `isEnding`, which must outlive the film.
    AVFormatContext* container = avformat_alloc_context();
    container->interrupt_callback = {
        [](void* ending) { return int(static_cast<const std::atomic<bool>*>(ending)->load()); },
        const_cast<std::atomic<bool>*>(&isEnding)};
    // A file may name others, also on the net. These kinds don't, and nothing but the file itself is opened.
    AVDictionary* options = nullptr;
    av_dict_set(&options, "format_whitelist", "mov,matroska,webm,ogg,avi,mpegts", 0);
    av_dict_set(&options, "protocol_whitelist", "file", 0);
    // The prefix keeps a colon in the path from being read as a protocol. On failure the library
    // frees the container itself, so the throws below leak nothing.
    const int result = avformat_open_input(&container, ("file:" + path).c_str(), nullptr, &options);
    av_dict_free(&options);
    if (result == AVERROR(ENOENT)) throw std::runtime_error("there is no such file");
    if (result < 0) throw std::runtime_error("it is no video, or damaged");
    return Container(container);
}

// Reads one container and decodes on demand. `NextPicture` and `NextSound` both go through
// `Receive`, which takes packets from the track's queue and reads on when that is empty; packets
// of the other track wait in theirs. Times given out count from the container's start, not from
// its own timestamps.
class Film final : public MediaFile {
public:
    Film(const std::string& path, const std::atomic<bool>& isEnding) : container_(engine::Open(path, isEnding)) {
        if (avformat_find_stream_info(container_.get(), nullptr) < 0) throw std::runtime_error("it is damaged");
        // Everything is left out at first; `OpenTrack` turns on the streams it opens.
        for (unsigned i = 0; i < container_->nb_streams; ++i) container_->streams[i]->discard = AVDISCARD_ALL;
        picture_ = OpenTrack(AVMEDIA_TYPE_VIDEO);
        if (!picture_.codec) throw std::runtime_error("it has no picture that can be shown");
        sound_ = OpenTrack(AVMEDIA_TYPE_AUDIO);
    }

    double Seconds() const override {
        // Without a stated duration the length is known only once all is read, and is 0 until
        // then.
        return container_->duration > 0 ? double(container_->duration) / AV_TIME_BASE : hasReadAll_ ? end_ : 0;
    }
    bool HasSound() const override { return sound_.codec != nullptr; }
    int Rate() const override { return HasSound() ? sound_.stream->codecpar->sample_rate : 0; }

    void Seek(double seconds) override {
        // The upper limit equals the target, so the reader lands at or before it, and
        // `NextPicture` drops what comes earlier.
        const int64_t place = std::llround((seconds + Start()) * AV_TIME_BASE);
        if (avformat_seek_file(container_.get(), -1, INT64_MIN, place, place, 0) < 0)
            throw std::runtime_error("another place of it can't be found");
        // Old packets and decoder state belong to the former place. Flushing also lets a decoder
        // that was drained take packets again.
        for (Track* track : {&picture_, &sound_}) {
            track->packets.clear();
            track->isDrained = false;
            if (track->codec) avcodec_flush_buffers(track->codec.get());
        }
        from_ = seconds;
    }

    std::optional<VideoPicture> NextPicture(double due) override {
        // Who is far behind still sees something move.
        constexpr int kMostLeftOut = 30;
        for (int leftOut = 0; Receive(picture_); ++leftOut) {
            const double time = TimeOf(picture_);
            const AVRational rate = picture_.stream->avg_frame_rate;
            // Without a known rate a picture is taken to last 0.04 seconds, as at 25 a second.
            const double lasts = rate.num > 0 ? av_q2d(av_inv_q(rate)) : 0.04;
            // Decoding begins at an earlier picture than the one that was sought.
            if (time + lasts <= from_ + 0.001) continue;
            // A picture that has ended by `due` is left out: with 0.04 each and `due` at 1.0, the
            // one at 0.92 goes and the one at 0.98 is shown.
            if (time + lasts > due || leftOut >= kMostLeftOut) return Convert(time);
        }
        constexpr double kTolerance = 0.5;
        // With 60 seconds stated, an end at 40 throws and one at 59.7 passes. Without a stated
        // duration `Seconds` is `end_` itself, so this can't throw.
        if (hasReadAll_ && end_ < Seconds() - kTolerance) throw std::runtime_error("the file is cut off");
        return std::nullopt;
    }

    std::optional<SoundPiece> NextSound() override {
        if (!Receive(sound_)) return std::nullopt;
        SoundPiece piece{TimeOf(sound_), {}};
        // The format may change within a stream, and a resampler fits only the one it was made
        // for.
        if (!resampler_ || frame_->format != sampleFormat_ || frame_->sample_rate != sampleRate_ ||
            frame_->ch_layout.nb_channels != channels_)
            MakeResampler();
        // An upper bound that counts samples still held in the resampler; the piece is cut to the
        // real count afterwards. Times two, as left and right alternate.
        const int room = swr_get_out_samples(resampler_.get(), frame_->nb_samples);
        piece.samples.resize(size_t(std::max(room, 0)) * 2);
        auto* to = reinterpret_cast<uint8_t*>(piece.samples.data());
        const int count = swr_convert(resampler_.get(), &to, room, const_cast<const uint8_t**>(frame_->extended_data),
                                      frame_->nb_samples);
        piece.samples.resize(size_t(std::max(count, 0)) * 2);
        return piece;
    }

private:
    // Any failure returns a track without a codec. The constructor throws for a missing picture
    // but goes on without sound.
    Track OpenTrack(AVMediaType type) {
        Track track;
        const AVCodec* decoder = nullptr;
        const int index = av_find_best_stream(container_.get(), type, -1, -1, &decoder, 0);
        if (index < 0) return track;
        track.stream = container_->streams[index];
        // A cover is no video.
        if (track.stream->disposition & AV_DISPOSITION_ATTACHED_PIC) return track;
        if (type == AVMEDIA_TYPE_AUDIO && track.stream->codecpar->sample_rate <= 0) return track;
        Codec codec(avcodec_alloc_context3(decoder));
        if (avcodec_parameters_to_context(codec.get(), track.stream->codecpar) < 0) return track;
        codec->pkt_timebase = track.stream->time_base;
        // The hardware count may be 0 when unknown, so it is held between 1 and 4.
        codec->thread_count = int(std::clamp(std::thread::hardware_concurrency(), 1u, 4u));
        if (avcodec_open2(codec.get(), decoder, nullptr) < 0) return track;
        track.stream->discard = AVDISCARD_DEFAULT;
        track.codec = std::move(codec);
        return track;
    }

    double Start() const {
        return container_->start_time == AV_NOPTS_VALUE ? 0 : double(container_->start_time) / AV_TIME_BASE;
    }
    double TimeOf(const Track& track) const {
        const int64_t time = frame_->best_effort_timestamp;
        // A frame without a timestamp is placed at the last sought position.
        return time == AV_NOPTS_VALUE ? from_ : double(time) * av_q2d(track.stream->time_base) - Start();
    }

    /// The track's next frame; false at its end. Damaged packets are skipped.
    bool Receive(Track& track) {
        for (;;) {
            // Finished frames are taken before more is sent, so the decoder has room for the next
            // packet.
            if (avcodec_receive_frame(track.codec.get(), frame_.get()) == 0) return true;
            if (track.isDrained) return false;
            // One read may bring a packet for the other track or for none, so it goes on until
            // this one has some or the file ends.
            while (track.packets.empty() && ReadPacket()) {
            }
            track.isDrained = track.packets.empty();
            // Null tells the decoder that no more comes. It then hands out the frames it still
            // holds before `Receive` returns false.
            avcodec_send_packet(track.codec.get(), track.isDrained ? nullptr : track.packets.front().get());
            if (!track.isDrained) track.packets.pop_front();
        }
    }

    bool ReadPacket() {
        Packet packet(av_packet_alloc());
        if (av_read_frame(container_.get(), packet.get()) < 0) {
            hasReadAll_ = true;
            return false;
        }
        for (Track* track : {&picture_, &sound_}) {
            if (!track->codec || packet->stream_index != track->stream->index) continue;
            const bool isWhole = packet->size > 0 && !(packet->flags & AV_PKT_FLAG_CORRUPT);
            // Packets come in decoding order, so a later one may end earlier; hence the maximum.
            // Damaged ones don't count, so that a cut file is noticed.
            if (isWhole && packet->pts != AV_NOPTS_VALUE)
                end_ =
                    std::max(end_, double(packet->pts + packet->duration) * av_q2d(track->stream->time_base) - Start());
            track->packets.push_back(std::move(packet));
            break;
        }
        return true;
    }

    VideoPicture Convert(double time) {
        const AVRational shape = av_guess_sample_aspect_ratio(container_.get(), picture_.stream, frame_.get());
        VideoPicture picture{time, frame_->width, frame_->height, {}};
        // Pixels that aren't square are evened out by width alone: 720 wide at 16:11 becomes 1047.
        // The limit keeps an odd ratio from asking for a huge picture.
        if (shape.num > 0 && shape.den > 0)
            picture.width = std::clamp(int(std::lround(frame_->width * av_q2d(shape))), 1, frame_->width * 4);

        // The call reuses the old scaler or frees it, so ownership is released to it and the
        // result taken back.
        scaler_.reset(sws_getCachedContext(scaler_.release(), frame_->width, frame_->height,
                                           AVPixelFormat(frame_->format), picture.width, picture.height,
                                           AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr));
        if (!scaler_) throw std::runtime_error("its pictures can't be shown");
        constexpr int kLeastOfHd = 720, kWhole = 1 << 16;
        // Streams that don't name their colours are judged by height: 720 rows and more count as
        // HD.
        const int colors = frame_->colorspace != AVCOL_SPC_UNSPECIFIED ? int(frame_->colorspace)
                           : frame_->height >= kLeastOfHd              ? SWS_CS_ITU709
                                                                       : SWS_CS_ITU601;
        // `kWhole` is 1.0 in 16.16 fixed point, so contrast and saturation stay as they are, and 0
        // leaves the brightness.
        sws_setColorspaceDetails(scaler_.get(), sws_getCoefficients(colors), frame_->color_range == AVCOL_RANGE_JPEG,
                                 sws_getCoefficients(SWS_CS_DEFAULT), 1, 0, kWhole, kWhole);

        // The scaler writes a few bytes past the last row.
        constexpr size_t kBeyond = 64;
        const size_t size = size_t(picture.width) * size_t(picture.height) * 4;
        picture.pixels.resize(size + kBeyond);
        uint8_t* const to[] = {picture.pixels.data()};
        const int stride[] = {picture.width * 4};
        sws_scale(scaler_.get(), frame_->data, frame_->linesize, 0, frame_->height, to, stride);
        picture.pixels.resize(size);
        return picture;
    }

    // The output is interleaved stereo floats at the rate that `Rate` reports, even when a frame
    // has another.
    void MakeResampler() {
        AVChannelLayout stereo;
        av_channel_layout_default(&stereo, 2);
        SwrContext* resampler = nullptr;
        swr_alloc_set_opts2(&resampler, &stereo, AV_SAMPLE_FMT_FLT, Rate(), &frame_->ch_layout,
                            AVSampleFormat(frame_->format), frame_->sample_rate, 0, nullptr);
        resampler_.reset(resampler);
        if (!resampler_ || swr_init(resampler_.get()) < 0) throw std::runtime_error("its sound can't be played");
        // Remembered for the comparison in `NextSound`.
        sampleFormat_ = frame_->format;
        sampleRate_ = frame_->sample_rate;
        channels_ = frame_->ch_layout.nb_channels;
    }

    // Must stay before the tracks: they are opened from it, and their `stream` pointers belong to
    // it.
    Container container_;
    Track picture_, sound_;
    // Shared by both tracks: the next `Receive` overwrites it, so a frame must be converted before
    // that.
    Frame frame_{av_frame_alloc()};
    std::unique_ptr<SwsContext, ScalerFreer> scaler_;
    Resampler resampler_;
    int sampleFormat_ = -1, sampleRate_ = 0, channels_ = 0;
    double from_ = 0;
    /// Of what was read so far.
    double end_ = 0;
    bool hasReadAll_ = false;
};

}  // namespace

}  // namespace engine

// The plain name allows a lookup at run time. The caller owns the result and must delete it; what
// the constructor throws passes through.
extern "C" engine::MediaFile* OpenFilm(const std::string& path, const std::atomic<bool>& isEnding) {
    return std::make_unique<engine::Film>(path, isEnding).release();
}
