/** Of what the wallet offers to Moxels. A manifest may name the least that its Moxel needs. */
const PLATFORM_VERSION = '1.0.0';

export function getPlatformVersion(): string {
  return PLATFORM_VERSION;
}
