#pragma once

#include <cstdint>
#include <string>

namespace M::Settings {

/// Settings of this device. Most are stored for each player separately, and each change is stored at once. Objects that depend on them
/// receive the message ConstUtility::MESSAGEGAMESETTING.
class GameSetting {
public:
    /// Returns the prefix of the preferences that belong to this player.
    static std::string key();

    // Battles.
    static bool IsLockViewMode();
    static void IsLockViewMode(bool on);
    static bool AttackAutoRotateToTarget();
    static void AttackAutoRotateToTarget(bool on);
    static void SetAttackAutoRotateToTarget(bool on) { AttackAutoRotateToTarget(on); }
    static bool IsLock();
    static void IsLock(bool on);
    /// How the player's hero fights: 0 controlled by hand, 1 half automatically, 2 automatically.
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

    // Display.
    /// The quality from 0, the best, to 3, the lowest.
    static int32_t ScreenQuality();
    static void ScreenQuality(int32_t quality);
    /// Changes the quality and stores it. A number beyond the range continues at its other end.
    static void SetSceneResolution(int32_t quality);
    /// Whether the player has switched fog on, and whether the current scene has any.
    static bool IsFog();
    static void IsFog(bool on);
    static bool SceneFog();
    static void SceneFog(bool on);
    /// Returns 0 if edges aren't smoothed; 1, 2 and 3 mean 2, 4 and 8 samples.
    static int32_t AntiAliasingIndex();
    /// 0 is off; 1, 2 and 3 mean 2, 4 and 8 samples.
    static void SetAntiAliasing(int32_t index);
    static void InitWindow() { SetAntiAliasing(AntiAliasingIndex()); }
    /// Index of the entry that the player has chosen in a list of resolutions or window sizes.
    static int32_t ResolutionIndex();
    static void ResolutionIndex(int32_t index);
    static int32_t WindowIndex();
    static void WindowIndex(int32_t index);
    /// Dots per inch, as the device reports them or as they were set later.
    static float screenDPI();
    static void screenDPI(float dots);
    /// Factors by which the screen is wider and higher now than when the program started.
    static float CurrentSceneWidthScale();
    static float CurrentSceneHeightScale();

    // Volumes, from 0 to 1.
    static float MusicVolume();
    static float SoundVolume();
    /// With `record`, the volume is also stored.
    static void SetMusicVolume(float value, bool record);
    /// Changes the volume of everything but the music.
    static void SetSoundVolume(float value, bool record);
    /// Applies the stored volumes.
    static void InitAudio();
    /// Stores the volumes for the start screen, where no player is logged in yet.
    static void KeepForCover(float music, float sounds);
};

}
