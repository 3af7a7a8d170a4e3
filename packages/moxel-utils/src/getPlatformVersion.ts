/** The version of the wallet's interface for Moxels. A manifest can require a minimum. */
const PLATFORM_VERSION = '1.0.0';

export function getPlatformVersion(): string {
  return PLATFORM_VERSION;
}
