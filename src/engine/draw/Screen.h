// Where the picture of the scene appears. Nothing is drawn until a window is opened or a picture is asked
// for, so whatever needs neither runs without a graphics chip.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/draw/Texture.h"

namespace Engine {

class Painter;

class Screen {
 public:
  Screen();
  ~Screen();

  // From now on every frame is drawn into it. It leaves room for its title bar, unless somebody has asked for
  // just this size. Throws std::runtime_error where there is no display.
  void OpenWindow(const std::string& title, bool isSizeAsked = false);
  // Draws every frame as in a window, and shows it to nobody: what that costs can be measured anywhere.
  void OpenUnseen();
  bool HasWindow() const { return hasWindow; }

  // The window may have lost what it showed; the next frame is drawn even if nothing has moved.
  void DrawAnew() { shownLook = 0; }

  // Pictures that its display takes in a second. Where the processor draws, it has enough to do with the usual ones.
  int32_t RefreshRate() const;

  // Seconds since the main camera moved, and all of the picture with it.
  double StillTime() const;

  // The scene as it is now, drawn the same with and without a window.
  Image TakePicture();
  int32_t DrawCalls() const;  // of the last picture

 private:
  void Open(const std::string& title, bool visible, int32_t titleBar = 0);
  void DrawFrame();
  RenderTexture& Canvas(Vector2Int size);

  struct Context;
  std::unique_ptr<Context> context;
  std::unique_ptr<Painter> painter;
  Ref<RenderTexture> canvas;  // what pictures are drawn on, and the window's while its edges are smoothed
  uint64_t shownLook = 0;     // of what the window shows; 0 when that is lost
  std::optional<bool> keepsPicture;  // the window, until the next one
  Matrix shownView{1};               // of the main camera
  double movedAt = 0;
  bool hasWindow = false;
};

Screen& TheScreen();

// Whether the program was started beside a display, which may still fail.
bool HasDisplay();

// Where there is no graphics chip, the driver that stands in for it works on a thread of its own from now on, and the
// main thread has half as much to do for a picture. Call it before other threads begin: they may read the environment
// while this writes there.
void GiveDriverAThread();

}  // namespace Engine
