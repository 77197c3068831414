/*
 * Plays clips as a stack of layers: `Play` adds one on top, `Animate` moves all of them on and
 * fades the top one in, and `Show` blends them into the pose and writes it. Layers below go once
 * the top one shows fully. `Play` makes the pose when it is first needed.
 */
#include "engine/animation/clip_player.h"

#include <ranges>

#include "engine/core/log.h"

namespace engine {

void ClipPlayer::Start() {
    // A clip that was played before the start is kept.
    if (clip.empty() || !layers_.empty() || !Play(clip)) return;
    SetTime(startTime);
    Show();
}

bool ClipPlayer::Play(std::string_view name, float fade) {
    const AnimationClip* found = clips ? clips->Find(name) : nullptr;
    if (!found) {
        Log::Error("\"{}\" has no clip \"{}\"", Name(), name);
        return false;
    }
    if (fade <= 0) layers_.clear();
    if (!pose_) pose_.emplace(object());
    // Points at the one clip but shares ownership of the whole set, so the clip outlives a change
    // of `clips`.
    Layer layer{{clips, found}};
    layer.bound = pose_->Bind(layer.clip);
    if (speed < 0) layer.time = found->length;
    if (fade > 0) layer.weight = 0, layer.rise = 1 / fade;
    layers_.push_back(std::move(layer));
    playing_ = true;
    return true;
}

void ClipPlayer::Stop() { playing_ = false; }

std::string_view ClipPlayer::Current() const {
    return layers_.empty() ? std::string_view() : layers_.back().clip->name;
}
float ClipPlayer::Length() const { return layers_.empty() ? 0 : layers_.back().clip->length; }
float ClipPlayer::Time() const { return layers_.empty() ? 0 : layers_.back().time; }

void ClipPlayer::SetTime(float seconds) {
    if (layers_.empty()) return;
    layers_.back().time = 0;
    Advance(layers_.back(), seconds);
}

int ClipPlayer::Advance(Layer& layer, float seconds) const {
    const float length = layer.clip->length;
    layer.time += seconds;
    if (!loop || length <= 0) {
        layer.time = std::clamp(layer.time, 0.0f, length);
        return 0;
    }
    // With a length of 2, a time of 5 gives 2 rounds and 1 second; -0.5 gives -1 round and 1.5
    // seconds.
    const float rounds = std::floor(layer.time / length);
    layer.time = std::clamp(layer.time - rounds * length, 0.0f, length);
    return int(std::abs(rounds));
}

void ClipPlayer::Show() {
    if (!pose_) return;
    float left = 1;
    // From the newest down, each takes its share of what is left: a top weight of 0.25 leaves 0.75
    // to the one below.
    for (const Layer& layer : layers_ | std::views::reverse) {
        pose_->Blend(layer.bound, layer.time, left * layer.weight);
        left *= 1 - layer.weight;
    }
    pose_->Write();
}

void ClipPlayer::Animate(float seconds) {
    if (!playing_) return;
    int rounds = 0;
    for (Layer& layer : layers_) {
        // Overwritten by each layer, so only the newest one's rounds are told.
        rounds = Advance(layer, seconds * speed);
        layer.weight = std::min(1.0f, layer.weight + layer.rise * seconds);
    }
    while (layers_.size() > 1 && layers_.back().weight >= 1) layers_.erase(layers_.begin());
    Show();
    const bool atEnd = speed < 0 ? Time() <= 0 : Time() >= Length();
    // A clip that ends while still fading in goes on until it shows fully.
    if (!loop && atEnd && layers_.back().weight >= 1) playing_ = false;
    for (; rounds > 0 && IsAlive() && playing_; --rounds) looped();
}

}  // namespace engine
