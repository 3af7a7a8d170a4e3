import { type AreaSettings, world } from '../environment';

export const moxelsSettings = {
  /** The registry for the packages of Moxels. A package's name is appended. */
  moxelPackagesUrl: [process.env.EXPO_PUBLIC_MOXEL_PACKAGES_URL, `${world}/moxel-packages`],
  /** The list of verified and blocked Moxels, and its signature file. */
  moxelRegistryUrl: [process.env.EXPO_PUBLIC_MOXEL_REGISTRY_URL, `${world}/moxel-registry/registry.json`],
  moxelRegistrySignatureUrl: [
    process.env.EXPO_PUBLIC_MOXEL_REGISTRY_SIGNATURE_URL,
    `${world}/moxel-registry/signature.json`,
  ],
  /** The public key for the list's signature: a compressed secp256k1 key in hex. */
  moxelRegistryPublicKey: [
    process.env.EXPO_PUBLIC_MOXEL_REGISTRY_PUBLIC_KEY,
    '0371102fc86b5c576c72f411e083cc03eb83d1b55065406ba2a483208dbb5074ab',
  ],
} satisfies AreaSettings;
