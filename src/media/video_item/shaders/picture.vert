#version 440

layout(location = 0) in vec4 corner;
layout(location = 1) in vec2 textureCorner;
layout(location = 0) out vec2 at;
layout(location = 1) out vec2 textureAt;

layout(std140, binding = 0) uniform Parameters {
  mat4 matrix;
  vec4 area;        // the shown rectangle: left, top, width, height
  float opacity;
  float radius;     // of the rounded corners
  float isPacked;   // 1: one texture with blue, green, red
  float isInAlpha;  // 1: the planes' samples are where opacity is
};

void main() {
  at = corner.xy;
  textureAt = textureCorner;
  gl_Position = matrix * corner;
}
