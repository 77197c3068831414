/*
 * Holds the fixed words by which code finds things in a scene: labels of spots, and tags of
 * objects. Labels come from the names of a model's objects, as the part before the first "__", so
 * a word changed here must be changed in the models and rules too. The members are static
 * constexpr and thus inline, so many files can include them without a second definition.
 */
#pragma once

#include <string_view>

namespace game {

/// What kinds of spots an adventure's places have. The course's scripts read the kinds here.
struct ArtLabels {
    // GroundOf compares it with regard to case, unlike the library: "actorPosition__a" marks a
    // standing place, "ActorPosition__a" does not.
    static constexpr std::string_view ActorPosition = "actorPosition";
    static constexpr std::string_view GoalLocation = "goalLocation";
    static constexpr std::string_view GoalIndicatorPosition = "goalIndicatorPosition";
    static constexpr std::string_view GoalCameraPosition = "goalCameraPosition";
    static constexpr std::string_view ItemLocation = "itemLocation";
    static constexpr std::string_view Vocab = "vocab";
    static constexpr std::string_view AmbientAudio = "ambientAudio";
    static constexpr std::string_view GoalTriggeredAnimation = "goalTriggeredAnimation";
    static constexpr std::string_view GoalAmbientAnimation = "goalAmbientAnimation";
    // Spots of this kind become barriers of the ground, and PlaceSpots takes them out of raycasts.
    // Both compare the case exactly.
    static constexpr std::string_view Boundaries = "boundaries";
    // Counts as a standing place, just as ActorPosition does.
    static constexpr std::string_view TeleporterDestination = "teleporterDestination";
    static constexpr std::string_view TeleporterSource = "teleporterSource";
    static constexpr std::string_view Conversable = "conversable";
    static constexpr std::string_view Touchtag = "touchtag";
};

/// Kinds of spots that other places have too.
struct CommonArtLabels {
    static constexpr std::string_view Waypoint = "waypoint";
    static constexpr std::string_view Effect = "effect";
    // The word in the scene is shorter than the member's name, so search for "debug" there.
    static constexpr std::string_view DebugObject = "debug";
    static constexpr std::string_view SkyboxCameraBounds = "skyboxCameraBounds";
    static constexpr std::string_view SkyboxObject = "skyboxObject";
    static constexpr std::string_view SkyboxSun = "skyboxSun";
    static constexpr std::string_view WorldSkyboxBounds = "worldSkyboxBounds";
    static constexpr std::string_view SkyboxCamera = "skyboxCamera";
};

/// Tags of the adventure's scene objects.
struct Tags {
    static constexpr std::string_view LevelSetup = "LevelSetup";
    // The word begins with a digit, which a C++ name can't, hence the other order.
    static constexpr std::string_view Panel3D = "3DPanel";
    static constexpr std::string_view ConversationUI = "ConversationUI";
    static constexpr std::string_view GoalsUI = "GoalsUI";
    static constexpr std::string_view RulesCheck = "RulesCheck";
    static constexpr std::string_view LevelLoader = "LevelLoader";
    static constexpr std::string_view ObjectLabelUI = "ObjectLabelUI";
    static constexpr std::string_view ClickBlocker = "ClickBlocker";
    static constexpr std::string_view MissionItem = "MissionItem";
    static constexpr std::string_view ConversationTab = "ConversationTab";
    static constexpr std::string_view DefaultStepSFX = "DefaultStepSFX";
    // Differs from the label ArtLabels::Conversable by its capital, so the two can't stand in for
    // each other in an exact comparison.
    static constexpr std::string_view Conversable = "Conversable";
    static constexpr std::string_view Companion = "Companion";
    static constexpr std::string_view CompanionCage = "CompanionCage";
    static constexpr std::string_view IndicatorPanel = "IndicatorPanel";
    static constexpr std::string_view SpeedAccuracyModUI = "SpeedAccuracyModUI";
};

}  // namespace game
