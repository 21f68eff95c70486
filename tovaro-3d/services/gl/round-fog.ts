/**
 * Fog that goes by how far away a thing is. Three's own goes by its depth, so that what lies at the side of a wide
 * picture stands out of the fog, and sinks back as the camera turns to it.
 */

import { Fog, ShaderChunk } from 'three';

/**
 * For three it is both of its kinds, and gets the numbers of the first with the programs of the second, which nobody
 * else here asks for. A `near` below zero says that no hills stand behind it: three hands on no other number.
 */
export class RoundFog extends Fog {
  readonly isFogExp2 = true;
}

ShaderChunk.fog_vertex = /* glsl */ `
#ifdef USE_FOG
  #ifdef FOG_EXP2
    vFogDepth = length( mvPosition.xyz );
  #else
    vFogDepth = - mvPosition.z;
  #endif
  vFogHeight = cameraPosition.y + dot( mvPosition.xyz, viewMatrix[ 1 ].xyz );
#endif
`;
ShaderChunk.fog_pars_vertex = /* glsl */ `
#ifdef USE_FOG
  varying float vFogDepth;
  varying float vFogHeight;
#endif
`;
ShaderChunk.fog_pars_fragment = /* glsl */ `
#ifdef USE_FOG
  uniform vec3 fogColor;
  varying float vFogDepth;
  varying float vFogHeight;
  uniform float fogNear;
  uniform float fogFar;
#endif
`;
ShaderChunk.fog_fragment = /* glsl */ `
#ifdef USE_FOG
  vec3 haze = fogColor;
  #ifdef FOG_EXP2
    float fogFactor = smoothstep( abs( fogNear ), fogFar, vFogDepth );
    // Mist lies on the ground: what rises out of it is as dark as the hills behind, or a tower would be a pale ghost.
    // Where there are no hills, whatever is far away has to vanish.
    if ( fogNear > 0.0 ) haze *= mix( vec3( 1.0 ), vec3( 0.86, 0.92, 0.97 ), smoothstep( 0.5, 12.0, vFogHeight ) );
  #else
    float fogFactor = smoothstep( fogNear, fogFar, vFogDepth );
  #endif
  gl_FragColor.rgb = mix( gl_FragColor.rgb, haze, fogFactor );
#endif
`;
