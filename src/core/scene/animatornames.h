/*
 * Spells each mood state twice: once with its layer in front, as in "Mouth.mouth_2", and once
 * bare, as in "mouth_2".
 */
#pragma once

/// Parameters, layers and states that the animators of all figures share:
/// `animator->Play(AnimatorUtilityExtensions::Mood_Mouth_Happy)`.
class AnimatorUtilityExtensions {
public:
    static constexpr auto MoveSpeed = "MoveSpeed";
    static constexpr auto MultiplierSpeed = "MultiplierSpeed";
    static constexpr auto Layer_Mood_Mouth = "Mouth";
    static constexpr auto Layer_Mood_Eye = "Eye";
    // The part before the dot equals Layer_Mood_Mouth, and the part after it equals
    // State_Mood_Mouth_Default. If a layer or state is renamed, both spellings have to change.
    static constexpr auto Mood_Mouth_Default = "Mouth.mouth_1";
    static constexpr auto Mood_Mouth_Happy = "Mouth.mouth_2";
    static constexpr auto Mood_Mouth_Pain = "Mouth.mouth_3";
    static constexpr auto Mood_Eye_Default = "Eye.eye_1";
    static constexpr auto Mood_Eye_Happy = "Eye.eye_2";
    static constexpr auto Mood_Eye_Pain = "Eye.eye_3";
    static constexpr auto State_Mood_Mouth_Default = "mouth_1";
    static constexpr auto State_Mood_Mouth_Happy = "mouth_2";
    static constexpr auto State_Mood_Mouth_Pain = "mouth_3";
    static constexpr auto State_Mood_Eye_Default = "eye_1";
    static constexpr auto State_Mood_Eye_Happy = "eye_2";
    static constexpr auto State_Mood_Eye_Pain = "eye_3";
};
