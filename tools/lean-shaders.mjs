// three.js writes its shaders for every material there can be, and phones load and read all of it. This leaves out the
// lines for what no material of this project asks for.

/** By their names in three.js; shaders know them as "USE_BUMPMAP" or "NUM_CLIPPING_PLANES". */
const UNUSED = [
  ...['anisotropyMap', 'transmission', 'transmissionMap', 'thicknessMap', 'dispersion', 'retroreflection'],
  ...['diffuseRoughness', 'diffuseRoughnessMap', 'iridescenceMap', 'iridescenceThicknessMap', 'specularMap'],
  ...['specularColorMap', 'specularIntensityMap', 'clearcoatMap', 'clearcoatNormalMap', 'clearcoatRoughnessMap'],
  ...['sheenColorMap', 'sheenRoughnessMap', 'displacementMap', 'bumpMap', 'aoMap', 'lightMap', 'gradientMap'],
  ...['alphaHash', 'batching', 'batchingColor', 'morphTargets', 'morphColors', 'morphNormals', 'instancingMorph'],
  ...['rectAreaLights', 'lightProbeGrids', 'sunLights', 'sunLightShadows', 'clippingPlanes'],
  ...['logarithmicDepthBuffer', 'reversedDepthBuffer', 'morphAttributes', 'uniformsGroups'],
];
/** Classes and methods that need what is left out, here or in tools/bundle.mjs. */
const NEEDY = [
  ...['BatchedMesh', 'RectAreaLight', 'LightProbeGrid', 'SunLight', 'UniformsGroup', 'setMorphAt', 'toJSON'],
  ...['\\w*KeyframeTrack', 'PropertyBinding', 'AnimationClip', 'AnimationMixer', 'WebXRManager'],
];
/** Set, written out or in short, or added to a record afterwards; and a renderer's headset. */
const asked = new RegExp(`\\b(${UNUSED.join('|')})\\s*[:=,}]|\\b(${NEEDY.join('|')})\\b|\\.(xr)\\b`);

/** What a file of the project asks for though it is left out here. */
export const missingIn = (code) => code.match(asked)?.slice(1).find(Boolean);

/** Textures have an anisotropy of their own, so nobody can tell whether a material asks for it. */
const gone = new Set([...UNUSED, 'anisotropy'].map((name) => name.toLowerCase()));

/** Whether a condition never holds: one factor of each of its terms is unused. */
const never = (condition) =>
  condition.split('||').every((term) =>
    term.split('&&').some((factor) => {
      const [, name] = factor.match(/^\s*(?:defined\(\s*)?(?:USE|NUM)_(\w+?)(?:\s*\)|\s*>\s*0)?\s*$/) ?? [];
      return name !== undefined && gone.has(name.replaceAll('_', '').toLowerCase());
    }),
  );

function lean(shader) {
  /** The conditions around a line: whether one of its branches was written, and whether this one is left out. */
  const around = [];
  const kept = shader.split('\n').map((line) => {
    const [, word, condition] = line.match(/^\s*#(if(?:n?def)?|elif|else|endif)\b(.*)$/) ?? [];
    if (word?.startsWith('if')) {
      const out = word !== 'ifndef' && never(condition);
      const hidden = around.some((one) => one.out);
      around.push({ written: !out, out });
      return hidden || out ? null : line;
    }
    const own = word && around.pop();
    if (around.some((one) => one.out) || (own && word === 'endif' && !own.written)) {
      if (own && word !== 'endif') around.push(own);
      return null;
    }
    if (!own || word === 'endif') return line;
    const { written } = own;
    const out = word === 'elif' && never(condition);
    around.push({ written: written || (word === 'elif' && !out), out });
    if (out || (word === 'else' && !written)) return null;
    return written ? line : line.replace('#elif', '#if');
  });
  return kept.filter((line) => line !== null).join('\n');
}

/** The shaders in the text of three.js: strings on one line. */
export const SHADERS = /"(?:[^"\\\n]|\\.)*#endif(?:[^"\\\n]|\\.)*"/g;

export const leanShader = (text) => JSON.stringify(lean(JSON.parse(text)));
