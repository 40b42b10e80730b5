#version 440

layout(location = 0) in vec2 at;
layout(location = 1) in vec2 textureAt;
layout(location = 0) out vec4 colour;

layout(std140, binding = 0) uniform Parameters {
  mat4 matrix;
  vec4 area;
  float opacity;
  float radius;
  float isPacked;
  float isInAlpha;
};
layout(binding = 1) uniform sampler2D first;
layout(binding = 2) uniform sampler2D second;
layout(binding = 3) uniform sampler2D third;

float sampleOf(vec4 texel) { return isInAlpha > 0.5 ? texel.a : texel.r; }

// Limited-range BT.601.
vec3 fromPlanes() {
  float y = 1.164384 * (sampleOf(texture(first, textureAt)) - 0.062745);
  float u = sampleOf(texture(second, textureAt)) - 0.501961;
  float v = sampleOf(texture(third, textureAt)) - 0.501961;
  return vec3(y + 1.596027 * v, y - 0.391762 * u - 0.812968 * v, y + 2.017232 * u);
}

// How much of this pixel lies inside the rounded rectangle.
float coverage() {
  vec2 middle = area.xy + 0.5 * area.zw;
  vec2 beyond = abs(at - middle) - 0.5 * area.zw + radius;
  float distance = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - radius;
  return clamp(0.5 - distance / max(fwidth(distance), 0.0001), 0.0, 1.0);
}

void main() {
  vec3 rgb = isPacked > 0.5 ? texture(first, textureAt).bgr : clamp(fromPlanes(), 0.0, 1.0);
  float alpha = opacity * (radius > 0.0 ? coverage() : 1.0);
  colour = vec4(rgb * alpha, alpha);
}
