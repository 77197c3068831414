#pragma once

#include <random>
#include <span>

#include "engine/render/draw_queue.h"
#include "engine/scene/object.h"

namespace engine {

/// A number between two ends, chosen anew each time. In scene data a number or [from, to].
struct Spread {
    float from = 0, to = 0;
    bool operator==(const Spread&) const = default;
};
void ReadJson(const Json& json, Spread& spread);

/// Little pictures that face the camera. It plays from the moment its object becomes active, for `duration` seconds or
/// over and over, and is alive until the last particle has gone; all in game time.
class ParticleSystem : public Component, private FlatSource {
public:
    enum class Shape {
        /// Outwards from within a ball with the radius `extent.x`.
        Sphere,
        /// From a disc with the radius `extent.x`, along the object's up and at most `angle` degrees off it.
        Cone,
        /// From within a box of the size `extent`, along the object's up.
        Box,
    };
    friend constexpr auto EnumMembers(Shape) {
        return std::array{EnumMember{"Sphere", 0}, EnumMember{"Cone", 1}, EnumMember{"Box", 2}};
    }
    struct Burst {
        /// In seconds from the beginning of each round.
        float time = 0;
        int count = 10;
        static constexpr auto Fields() {
            return ListFields(Field("time", &Burst::time), Field("count", &Burst::count));
        }
    };

    float duration = 1;
    bool loop = false;
    /// Particles a second.
    float rate = 10;
    std::vector<Burst> bursts;
    int maximum = 1000;
    Shape shape = Shape::Cone;
    Vec3 extent{0.1f, 0.1f, 0.1f};
    float angle = 25;
    Spread life{1, 1};
    Spread speed{1, 1};
    /// Metres a second each second, downwards.
    float gravity = 0;
    Spread size{0.1f, 0.1f};
    /// Particles grow with the object's scale; else only the room that they come from does.
    bool scalesSize = true;
    /// Factors and colours at even steps over a particle's life, blended in between; empty leaves them as they are.
    std::vector<float> sizeOverLife;
    std::vector<Color> colorOverLife;
    Color color;
    /// None draws plain squares.
    std::shared_ptr<Texture> texture;
    int queue = Material::kTransparent;
    int order = 0;
    /// Particles move along with the object; else they stay where they are in the world.
    bool local = true;

    /// From the beginning. Those that are there stay.
    void Play();
    /// No new ones.
    void Stop() { playing_ = false; }
    void Clear() { particles_.clear(); }
    bool IsPlaying() const { return playing_; }
    /// It plays or has particles left, or one of those below its object does.
    bool Alive(bool withChildren = true) const;

    size_t Count() const { return particles_.size(); }
    /// In the world, oldest first.
    std::vector<Vec3> Positions() const;
    /// Moves the oldest ones, one for each position.
    void SetPositions(std::span<const Vec3> positions);

    static constexpr auto Fields() {
        using P = ParticleSystem;
        return ListFields(Field("duration", &P::duration), Field("loop", &P::loop), Field("rate", &P::rate),
                          Field("bursts", &P::bursts), Field("maximum", &P::maximum), Field("shape", &P::shape),
                          Field("extent", &P::extent), Field("angle", &P::angle), Field("life", &P::life),
                          Field("speed", &P::speed), Field("gravity", &P::gravity), Field("size", &P::size),
                          Field("scalesSize", &P::scalesSize), Field("sizeOverLife", &P::sizeOverLife),
                          Field("colorOverLife", &P::colorOverLife), Field("color", &P::color),
                          Field("texture", &P::texture), Field("queue", &P::queue), Field("order", &P::order),
                          Field("local", &P::local));
    }

protected:
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

private:
    /// In the object's space when `local`, else in the world's.
    struct Particle {
        Vec3 position, velocity;
        float age = 0, life = 1, size = 1;
    };

    void Collect(const Camera& camera, std::vector<const FlatBatch*>& out) override;
    void Move(float seconds);
    void Emit(float seconds);
    void Add();
    float Random(Spread spread);

    std::vector<Particle> particles_;
    bool playing_ = false;
    float time_ = 0;
    /// Parts of a particle that are due.
    float due_ = 0;
    std::minstd_rand random_;
    /// One for each camera that draws.
    std::map<const Camera*, FlatBatch> batches_;
};

}  // namespace engine
