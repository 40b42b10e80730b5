// Paints the scene: every call fills a canvas with the tracks' newest pictures in their tiles.
#pragma once

#include "native/local_recording/media_sources.h"
#include "native/local_recording/scene.h"

#include <vector>

namespace native {

class Compositor {
 public:
  explicit Compositor(const MediaSources& sources) : sources_(sources) {}

  // From any thread; the next picture follows them.
  void setScene(Scene scene);
  void setBitmap(const std::string& id, SceneBitmap bitmap);

  // Fills width * height pixels in the byte order blue, green, red, alpha. One thread only.
  void compose(std::vector<std::uint8_t>& canvas, int width, int height);

 private:
  using Bitmaps = std::map<std::string, std::shared_ptr<const SceneBitmap>>;

  const MediaSources& sources_;
  std::mutex lock_;
  std::shared_ptr<const Scene> scene_ = std::make_shared<Scene>();
  Bitmaps bitmaps_;

  struct Columns {
    std::vector<int> y, u, v;
  };
  struct Canvas;
  void drawTile(const Canvas& canvas, const SceneTile& tile, const Bitmaps& bitmaps);
  void drawPicture(const Canvas& canvas, const SceneTile& tile, const VideoFrame& frame);

  Columns columns_;                    // Where in a source row each column of the tile lies.
  std::vector<std::uint8_t> samples_;  // One row of the tile as Y, U and V.
};

}  // namespace native
