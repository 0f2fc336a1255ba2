#pragma once

#include <cstdint>
#include <string>

namespace M::Settings {

/// What a player sets on this device. Most of it is kept for each player; every change is kept at once. Whoever
/// draws by it hears "m_14" (ConstUtility::MESSAGEGAMESETTING).
class GameSetting {
public:
    /// The start of the keys of this player's settings.
    static std::string key();

    // Battles.
    static bool IsLockViewMode();
    static void IsLockViewMode(bool on);
    static bool AttackAutoRotateToTarget();
    static void AttackAutoRotateToTarget(bool on);
    static void SetAttackAutoRotateToTarget(bool on) { AttackAutoRotateToTarget(on); }
    static bool IsLock();
    static void IsLock(bool on);
    /// 0 to 2: how heroes fight by themselves.
    static int32_t AutoAiMode();
    static void AutoAiMode(int32_t mode);
    static bool IsAutoFind() { return AutoAiMode() == 0; }
    static std::string AutoAiFindName() { return "Player0"; }
    static std::string AutoAiModeName() { return "Player" + std::to_string(AutoAiMode()); }

    // Effects of the camera.
    static bool IsGodLight();
    static void IsGodLight(bool on);
    static bool IsMotionBlur();
    static void IsMotionBlur(bool on);
    static bool IsDepthField();
    static void IsDepthField(bool on);
    static bool IsFloodLight();
    static void IsFloodLight(bool on);
    static bool IsHDR();
    static void IsHDR(bool on);
    static void SetFloodlight(bool on) { IsFloodLight(on); }
    static void SetDepthField(bool on) { IsDepthField(on); }
    static void SetMotionBlur(bool on) { IsMotionBlur(on); }
    static void SetGodLight(bool on) { IsGodLight(on); }
    static void SetCameraEffect(bool flood, bool depth, bool motion, bool light);
    /// Does nothing, because camera effects need no preparation.
    static void InitCameraEffect() { }

    // The picture.
    /// 0 is the best, 3 the lowest.
    static int32_t ScreenQuality();
    static void ScreenQuality(int32_t quality);
    /// Draws at that quality and keeps it.
    static void SetSceneResolution(int32_t quality);
    /// Whether the player wants fog, and whether the scene has any.
    static bool IsFog();
    static void IsFog(bool on);
    static bool SceneFog();
    static void SceneFog(bool on);
    static int32_t AntiAliasingIndex();
    /// 0 is off, then 2, 4 and 8 samples.
    static void SetAntiAliasing(int32_t index);
    static void InitWindow() { SetAntiAliasing(AntiAliasingIndex()); }
    /// What the player chose last in lists of such things.
    static int32_t ResolutionIndex();
    static void ResolutionIndex(int32_t index);
    static int32_t WindowIndex();
    static void WindowIndex(int32_t index);
    /// Dots per inch, as the device tells it or as it was set since.
    static float screenDPI();
    static void screenDPI(float dots);
    /// How much wider and higher the screen is now than at the start.
    static float CurrentSceneWidthScale();
    static float CurrentSceneHeightScale();

    // Volumes, from 0 to 1.
    static float MusicVolume();
    static float SoundVolume();
    static void SetMusicVolume(float value, bool record);
    static void SetSoundVolume(float value, bool record);
    /// Applies the volumes that are stored.
    static void InitAudio();
    /// What the cover takes, where nobody is logged in yet.
    static void KeepForCover(float music, float sounds);
};

}
