import { MeshBasicMaterial, type MeshBasicMaterialParameters, type Texture } from 'three';

/**
 * Pictures are drawn at a quarter of their size, where a single look at them would skip most of their pixels
 * and leave jagged edges. So each pixel looks at nine places of the patch that it covers. Colours count by
 * their opacity: the transparent surroundings must not darken the edge.
 */
const CRISP_MAP_FRAGMENT = /* glsl */ `
#ifdef USE_MAP
  vec2 acrossPixel = dFdx( vMapUv ) / 3.0;
  vec2 downPixel = dFdy( vMapUv ) / 3.0;
  vec4 sampledDiffuseColor = vec4( 0.0 );
  for ( int i = -1; i <= 1; i ++ ) {
    for ( int j = -1; j <= 1; j ++ ) {
      vec4 look = texture2D( map, vMapUv + float( i ) * acrossPixel + float( j ) * downPixel );
      sampledDiffuseColor += vec4( look.rgb * look.a, look.a );
    }
  }
  sampledDiffuseColor.rgb /= max( sampledDiffuseColor.a, 0.0001 );
  sampledDiffuseColor.a /= 9.0;
  diffuseColor *= sampledDiffuseColor;
#endif`;

function makeCrisp(material: MeshBasicMaterial): MeshBasicMaterial {
  material.onBeforeCompile = (shader) => {
    shader.fragmentShader = shader.fragmentShader.replace('#include <map_fragment>', CRISP_MAP_FRAGMENT);
  };
  material.customProgramCacheKey = () => 'crisp-artwork';
  // The library's own copy would forget the above, and ghosts and bursts are made of copies.
  const plainCopy = material.clone;
  material.clone = () => makeCrisp(plainCopy.call(material) as MeshBasicMaterial) as typeof material;
  return material;
}

/**
 * The material of a picture that faces the player: unlit and without tone mapping, so that the artwork
 * shows the colours in which it was painted.
 */
export function createArtworkMaterial(
  map: Texture | null | undefined,
  parameters: MeshBasicMaterialParameters = {},
): MeshBasicMaterial {
  return makeCrisp(new MeshBasicMaterial({ map: map ?? null, toneMapped: false, ...parameters }));
}
