import { deriveMoxelStateEntropy } from '@nembra/keyring-controller';
import { bytesToHex } from '@noble/hashes/utils';

/** The password that encrypts a Moxel's state. It depends only on the recovery phrase and the Moxel. */
export function getEncryptionEntropy({ moxelId, seed }: { moxelId: string; seed: Uint8Array }): string {
  const entropy = deriveMoxelStateEntropy({ seed, moxelId });
  try {
    return bytesToHex(entropy);
  } finally {
    entropy.fill(0);
  }
}
