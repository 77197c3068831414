/*
 * Each frame ages and moves the particles that exist, then emits new ones by bursts and rate, and
 * for each camera that draws it builds squares facing that camera. Moving comes first, so a new
 * particle starts with age 0 and is drawn where it was born. New particles are appended and dead
 * ones erased without reordering, which keeps the list oldest first. Whether positions and
 * velocities are the object's or the world's depends on `local`, and emitting, moving and drawing
 * all have to agree on it.
 */
#include "engine/particles/particles.h"

#include "engine/core/clock.h"
#include "engine/render/camera.h"

namespace engine {

namespace {

/// Between the list's values, which stand at even steps from 0 to 1.
template <class T>
T AlongList(const std::vector<T>& list, float t, T otherwise) {
    if (list.empty()) return otherwise;
    // With three values and t = 0.25 the place is 0.5, halfway between the first and second. At t
    // = 1 `before` is already the last index, so the next one is clamped to it.
    const float place = Clamp01(t) * float(list.size() - 1);
    const size_t before = size_t(place);
    return Lerp(list[before], list[std::min(before + 1, list.size() - 1)], place - float(before));
}

}  // namespace

void ReadJson(const Json& json, Spread& spread) {
    if (json.IsArray()) {
        if (json.Size() != 2) throw JsonError("a number or [from, to] is expected");
        ReadJson(json.Items()[0], spread.from);
        ReadJson(json.Items()[1], spread.to);
    } else {
        ReadJson(json, spread.from);
        spread.to = spread.from;
    }
}

void ParticleSystem::Enabled() {
    FlatSource::Add(*this);
    Clear();
    Play();
}

void ParticleSystem::Disabled() {
    FlatSource::Remove(*this);
    Stop();
    Clear();
}

void ParticleSystem::Play() {
    // Two alike beside each other look different. Seeds that are near each other would begin alike.
    static uint32_t lastSeed = 0;
    random_.seed(lastSeed += 0x9E3779B9);
    playing_ = true;
    time_ = due_ = 0;
}

bool ParticleSystem::Alive(bool withChildren) const {
    if (playing_ || !particles_.empty()) return true;
    return withChildren && std::ranges::any_of(object().GetAllBelow<ParticleSystem>(),
                                               [](const ParticleSystem* below) { return below->Alive(false); });
}

std::vector<Vec3> ParticleSystem::Positions() const {
    std::vector<Vec3> positions;
    positions.reserve(particles_.size());
    for (const Particle& particle : particles_)
        positions.push_back(local ? object().ToWorld(particle.position) : particle.position);
    return positions;
}

void ParticleSystem::SetPositions(std::span<const Vec3> positions) {
    // The inverse is taken once for all particles. Surplus positions, or particles beyond the last
    // position, are left out.
    const Matrix toLocal = local ? object().World().Inverse() : Matrix();
    for (size_t i = 0; i < std::min(positions.size(), particles_.size()); ++i)
        particles_[i].position = toLocal.Point(positions[i]);
}

void ParticleSystem::Frame() {
    const float seconds = Clock::Instance().Frame();
    Move(seconds);
    float left = seconds;
    while (playing_ && left > 0) {
        // A frame is cut where a round ends: with a duration of 1, time_ at 0.9 and a frame of
        // 0.25, a loop emits for 0.1, starts again at 0 and emits for 0.15. If the duration was
        // lowered below time_, the step is 0 and the round ends at once.
        const float step = std::min(left, std::max(0.0f, duration - time_));
        Emit(step);
        time_ += step;
        left -= step;
        if (time_ < duration) continue;
        time_ = 0;
        // A round without length would never use the time up.
        if (!loop || duration <= 0) playing_ = false;
    }
}

void ParticleSystem::Move(float seconds) {
    const Vec3 pull = Vec3{0, -gravity * seconds, 0};
    // Local velocities are along the object's axes, so the world's downward pull is turned into
    // them.
    const Vec3 fall = local ? object().Rotation().Inverse() * pull : pull;
    for (Particle& particle : particles_) {
        particle.age += seconds;
        particle.velocity += fall;
        particle.position += particle.velocity * seconds;
    }
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
}

void ParticleSystem::Emit(float seconds) {
    // The end of a step is excluded, so a burst on the border of two steps fires only in the
    // second. The test for equality lets a burst at 0 fire in a step without length, as when the
    // duration is 0.
    for (const Burst& burst : bursts)
        if (burst.time >= time_ && (burst.time < time_ + seconds || burst.time == time_))
            for (int i = 0; i < burst.count; ++i) Add();
    // The fraction carries over: at rate 10 and steps of 0.04 s, due_ goes 0.4, 0.8, 1.2, then one
    // is added and 0.2 stays. When the system is full the count still runs down, so no backlog
    // builds up.
    for (due_ += rate * seconds; due_ >= 1; --due_) Add();
}

float ParticleSystem::Random(Spread spread) {
    return std::uniform_real_distribution(0.0f, 1.0f)(random_) * (spread.to - spread.from) + spread.from;
}

void ParticleSystem::Add() {
    if (particles_.size() >= size_t(std::max(0, maximum))) return;
    const float around = Random({0, 360});
    Vec3 position, way = Vec3::Up();
    switch (shape) {
        case Shape::Sphere: {
            const float height = Random({-1, 1});
            const float across = std::sqrt(1 - height * height);
            way = Quat::AroundAxis(Vec3::Up(), around) * Vec3{0, height, across};
            // The cube root spreads particles evenly through the ball: an eighth of the volume
            // lies within half the radius, and cbrt(1/8) is 1/2.
            position = way * extent.x * std::cbrt(Random({0, 1}));
            break;
        }
        case Shape::Cone: {
            const Quat turn = Quat::AroundAxis(Vec3::Up(), around);
            const float out = std::sqrt(Random({0, 1}));
            position = turn * Vec3{0, 0, out * extent.x};
            // The tilt grows from the middle to the rim: with an angle of 25, a particle halfway
            // out leans 12.5 degrees.
            way = turn * Quat::AroundAxis(Vec3::Right(), out * angle) * Vec3::Up();
            break;
        }
        case Shape::Box:
            position = Vec3{Random({-0.5f, 0.5f}), Random({-0.5f, 0.5f}), Random({-0.5f, 0.5f})} * extent;
            break;
    }
    constexpr float kShortest = 1e-3f;
    // Drawing divides age by life, so a life of 0 must not get in.
    Particle particle{position, way * Random(speed), 0, std::max(Random(life), kShortest), Random(size)};
    if (!local) {
        particle.position = object().ToWorld(position);
        particle.velocity = object().World().Direction(particle.velocity);
    }
    particles_.push_back(particle);
}

void ParticleSystem::Collect(const Camera& camera, std::vector<const FlatBatch*>& out) {
    if (particles_.empty() || !camera.Sees(object().Layer())) return;
    static const std::shared_ptr<Material> material = [] {
        auto made = std::make_shared<Material>();
        made->shader = "particle";
        return made;
    }();
    // A std::map doesn't move its elements, so pointers already handed out stay valid when another
    // camera gets its batch.
    FlatBatch& batch = batches_[&camera];
    batch.vertices.clear();
    batch.indices.clear();
    batch.texture = texture;
    batch.material = material;
    batch.queue = queue;
    batch.order = order;
    batch.layer = object().Layer();
    const Vec3 center = object().Position();
    batch.place = Matrix::Place(center, {}, Vec3::One());

    const Vec3 right = camera.object().Right(), up = camera.object().Up();
    const float scale = scalesSize ? std::abs(object().Scale().y) : 1;
    const std::vector<Vec3> positions = Positions();
    for (size_t i = 0; i < particles_.size(); ++i) {
        const Particle& particle = particles_[i];
        const float age = particle.age / particle.life;
        const float half = particle.size * AlongList(sizeOverLife, age, 1.0f) * scale / 2;
        const Color tint = color * AlongList(colorOverLife, age, Color::White());
        const auto first = uint32_t(batch.vertices.size());
        for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}, Vec2{1, 0}}) {
            const Vec3 offset = right * (half * (corner.x * 2 - 1)) + up * (half * (corner.y * 2 - 1));
            batch.vertices.push_back({positions[i] - center + offset, corner, tint});
        }
        for (const uint32_t index : {0u, 1u, 2u, 0u, 2u, 3u}) batch.indices.push_back(first + index);
    }
    out.push_back(&batch);
}

}  // namespace engine
