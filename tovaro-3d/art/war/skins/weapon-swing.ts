/** How weapons strike in a battle: the bodies stay steady, one blow takes about a second. */

/** What a weapon does, as `aWpn` tells it: `weaponSwing` below has the way of each. */
export const SWING = {
  /** A spear, levelled and stabbed. */
  thrust: 0,
  slash: 1,
  hammer: 2,
  /** An arrow, drawn and loosed. */
  bow: 3,
  /** A lance or blade swung from the saddle. */
  mounted: 4,
} as const;

/** The share of a weapon's way at a moment `p` of the blow: drawn back to `from`, struck to `to`, held, returned. */
const stroke = /* glsl */ `
float stroke(float p, float drawn, float struck, float held, float from, float to) {
  if (p < drawn) return from * smoothstep(0.0, drawn, p);
  if (p < struck) return mix(from, to, (p - drawn) / (struck - drawn));
  return to * (1.0 - smoothstep(held, 1.0, p));
}
float bowDrawn(float p) {
  return p < 0.4 ? smoothstep(0.0, 0.4, p) : 0.0;
}`;

/** Turns the way from a hand to a corner: first forwards, then aside. */
const turn = /* glsl */ `
vec3 swung(vec3 at, vec3 hand, float pitch, float yaw) {
  vec3 way = at - hand;
  vec2 b = vec2(cos(pitch), sin(pitch));
  vec2 a = vec2(cos(yaw), sin(yaw));
  way.yz = vec2(way.y * b.x - way.z * b.y, way.y * b.y + way.z * b.x);
  way.xz = vec2(way.x * a.x + way.z * a.y, way.z * a.x - way.x * a.y);
  return hand + way;
}`;

/** `weaponSwing` moves a corner of a weapon of a kind, at a strength from 0 to 1, at a moment of the blow. */
export const WEAPON_GLSL = /* glsl */ `${stroke}${turn}
vec3 weaponSwing(vec3 at, float kind, float strength, float p) {
  if (strength <= 0.0) return at;
  if (kind < 0.5) {
    at = swung(at, vec3(0.3, 0.55, 0.15), 1.2 * strength, 0.0);
    at.z += strength * stroke(p, 0.35, 0.45, 0.56, -0.3, 0.72);
    return at;
  }
  if (kind < 1.5) {
    float pitch = stroke(p, 0.35, 0.47, 0.56, -1.3, 0.8);
    float yaw = stroke(p, 0.35, 0.47, 0.56, 1.3, -1.7);
    return swung(at, vec3(0.4, 0.42, 0.16), strength * pitch, strength * yaw);
  }
  if (kind < 2.5) return swung(at, vec3(0.34, 0.3, 0.12), strength * stroke(p, 0.38, 0.47, 0.6, -1.4, 0.9), 0.0);
  if (kind > 3.5) {
    float pitch = stroke(p, 0.35, 0.47, 0.56, -1.0, 0.9);
    float yaw = stroke(p, 0.35, 0.47, 0.56, 0.6, -0.8);
    return swung(at, vec3(0.35, 1.95, 0.05), strength * pitch, strength * yaw);
  }
  // A loosed arrow is gone until the next one is nocked.
  if (strength > 0.5 && p > 0.42 && p < 0.7) return vec3(-0.34, 0.45, 0.1);
  at.z -= 0.28 * strength * bowDrawn(p);
  return at;
}`;
