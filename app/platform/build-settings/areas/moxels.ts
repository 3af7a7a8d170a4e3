import { type AreaSettings, world } from '../environment';

export const moxelsSettings = {
  /** Where the packages of Moxels are kept. A package's name is appended. */
  moxelPackagesUrl: [process.env.EXPO_PUBLIC_MOXEL_PACKAGES_URL, `${world}/moxel-packages`],
  /** The list of verified and blocked Moxels, and the file with its signature. */
  moxelRegistryUrl: [process.env.EXPO_PUBLIC_MOXEL_REGISTRY_URL, `${world}/moxel-registry/registry.json`],
  moxelRegistrySignatureUrl: [
    process.env.EXPO_PUBLIC_MOXEL_REGISTRY_SIGNATURE_URL,
    `${world}/moxel-registry/signature.json`,
  ],
  /** Of the key that signs the list: secp256k1, compressed, as hexadecimal digits. */
  moxelRegistryPublicKey: [
    process.env.EXPO_PUBLIC_MOXEL_REGISTRY_PUBLIC_KEY,
    '0371102fc86b5c576c72f411e083cc03eb83d1b55065406ba2a483208dbb5074ab',
  ],
} satisfies AreaSettings;
