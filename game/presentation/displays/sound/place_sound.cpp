/*
 * Gives a place its looping sound by adding an audio source to the first ambient spot below that
 * has none.
 */
#include "game/presentation/displays/sound/place_sound.h"

#include "game/spots/art_code_contract.h"
#include "game/spots/art_labels.h"

namespace game {

void PlaceSound::Created() {
    bool isHeard = false;
    for (ArtCodeContract* spot : object().GetAllBelow<ArtCodeContract>(true)) {
        if (spot->label != ArtLabels::AmbientAudio || spot->Get<engine::AudioSource>()) continue;
        // The exchange yields false just once, so the first free spot gets the source and later
        // free ones are destroyed.
        if (std::exchange(isHeard, true)) {
            engine::Destroy(spot);
            continue;
        }
        auto& source = spot->object().Add<engine::AudioSource>();
        source.SetClip(clip);
        source.volume = volume;
        source.loop = true;
        source.playOnLoad = true;
    }
}

}  // namespace game
