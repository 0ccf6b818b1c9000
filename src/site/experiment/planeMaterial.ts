/*
 * Creates the shader material for one gallery plane. The vertex shader bends the plane with the
 * scroll force and makes it wave under the pointer; the fragment shader blurs the picture and
 * applies the opacity. The uniform names in the shader text have to match the keys in
 * createPlaneMaterial.
 */
import { ShaderMaterial, type Texture } from 'three'

/**
 * Only vertices move, so the plane needs many segments to look curved. The smoothstep holds the
 * left edge still while the right one waves.
 */
const vertexShader = `
uniform float scrollForce;
uniform float time;
uniform float isHovered;
varying vec2 place;

void main() {
  place = uv;
  float x = position.x;
  float curve = scrollForce * 0.3;
  float bend = dot(position.xy, position.xy) * curve;
  float ripple = sin(2.0 * x + 3.0 * scrollForce) * 0.02 + sin(2.5 * position.y + 2.0 * scrollForce) * 0.015;
  float flag = (sin(3.0 * x + 8.0 * time) * 0.1 + sin(5.0 * x + 12.0 * time) * 0.03) * smoothstep(-0.5, 0.5, x);
  float depth = position.z - (bend + ripple * abs(curve) * 2.0 + flag * isHovered);
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position.xy, depth, 1.0);
}`

/**
 * Averages a 5 by 5 grid of samples, the centre weighing 1 and its direct neighbours 0.5; dividing
 * by the sum keeps the brightness. The reach is in texels, so a blurAmount of 8 sets samples 8
 * texels apart.
 */
const fragmentShader = `
uniform sampler2D map;
uniform float opacity;
uniform float blurAmount;
uniform float scrollForce;
varying vec2 place;

vec4 blurred() {
  vec2 reach = blurAmount / vec2(textureSize(map, 0));
  vec4 sum = vec4(0.0);
  float weights = 0.0;
  for (int i = -2; i <= 2; i++) {
    for (int j = -2; j <= 2; j++) {
      float weight = 1.0 / (1.0 + length(vec2(i, j)));
      sum += texture2D(map, place + vec2(i, j) * reach) * weight;
      weights += weight;
    }
  }
  return sum / weights;
}

void main() {
  vec4 colour = blurAmount > 0.0 ? blurred() : texture2D(map, place);
  gl_FragColor = vec4(colour.rgb + abs(scrollForce) * 0.005, colour.a * opacity);
}`

export function createPlaneMaterial() {
  const uniforms = {
    map: { value: null as Texture | null },
    opacity: { value: 1 },
    blurAmount: { value: 0 },
    scrollForce: { value: 0 },
    time: { value: 0 },
    isHovered: { value: 0 },
  }
  // Each call has its own uniforms, so planes don't share a picture or an opacity. Object.assign
  // also keeps their exact keys in the type.
  return Object.assign(new ShaderMaterial({ transparent: true, vertexShader, fragmentShader }), { uniforms })
}
export type PlaneMaterial = ReturnType<typeof createPlaneMaterial>
