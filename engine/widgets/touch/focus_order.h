#pragma once

#include "engine/scene/object.h"
#include "engine/widgets/touch/touch_target.h"

namespace engine {

class Camera;
class ScrollView;

/// On a page the focus begins with the first thing on or below an object that has this, or that shows one which has it,
/// else with the page's first. One that lies within another goes first.
class FocusStart : public Component {
public:
    /// The one that a thing belongs to; none when nothing begins there.
    static const FocusStart* Of(const Object& thing);

    /// Seconds since the application started.
    double Since() const { return since_; }

protected:
    void Enabled() override;

private:
    double since_ = 0;
};

/// Beside a button that does something with all things of a list, such as to check a sentence, or with the one that was
/// chosen there: the focus goes there once the keys have taken the last one elsewhere or chosen one, down from the last
/// line, to the side from wheels, and with Enter after a finger.
class FocusEnd : public Component {};

/// What can be in focus, and in which order: all that has a use for the keys and that a finger could touch.
namespace focus {

/// Of all components that are on.
TouchTarget::KeyUse UseOfKeys(const Object& thing);

/// Could a finger touch it, if need be after a look further down its list? `Waits` is for a page on its way.
enum class Reach { Free, Waits, Covered };
Reach ReachOf(const Object& thing);

/// All that can be in focus now, as it is read. A list or a text is read to its end before what stands beside it.
std::vector<Object*> Things(bool rightToLeft);
/// Those of them where something has begun since then, in seconds since the start.
std::vector<Object*> Starts(bool rightToLeft, double since = 0, Reach reach = Reach::Free);

/// It shows by itself that the focus begins there, as the chosen one of a list does.
bool IsChosen(const Object& thing);

// Of some things in their order, none where there is none:
/// Where the focus begins.
Object* First(const std::vector<Object*>& things);
/// What is done with all things of a list.
Object* End(const std::vector<Object*>& things);
/// What follows a thing among those beside it, or stands before it where it is the last.
Object* Neighbour(const Object& thing, std::vector<Object*> things);

/// The camera that shows it and takes its touches; may be none.
const Camera* CameraOf(const Object& thing);
// Where things stand, in pixels.
Rect PlaceOf(const Object& thing);
/// The list that a thing lies in; none when it lies in none.
ScrollView* ListOf(const Object& thing);
/// The part of the screen that a list shows its things in; none for what ends with the screen, such as a map.
std::optional<Rect> WindowOf(const ScrollView& list);

}  // namespace focus

}  // namespace engine
