import { deriveMoxelStateEntropy } from '@nembra/keyring-controller';
import { bytesToHex } from '@noble/hashes/utils';

/** The password under which a Moxel's state is stored. One phrase always has the same for one Moxel. */
export function getEncryptionEntropy({ moxelId, seed }: { moxelId: string; seed: Uint8Array }): string {
  const entropy = deriveMoxelStateEntropy({ seed, moxelId });
  try {
    return bytesToHex(entropy);
  } finally {
    entropy.fill(0);
  }
}
