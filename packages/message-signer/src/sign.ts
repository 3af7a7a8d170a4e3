import { deriveMoxelEntropy } from '@nembra/keyring-controller';
import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils';
import { MESSAGE_SIGNER_MOXEL_ID } from './constants';

/** The compressed public key for a phrase's seed, in hex. */
export function getPublicKey(seed: Uint8Array): string {
  return withKey(seed, (key) => bytesToHex(secp256k1.getPublicKey(key)));
}

/** The signature's r and s in hex. It is always the same for the same message. */
export function signMessage(seed: Uint8Array, message: string): string {
  return withKey(seed, (key) => secp256k1.sign(sha256(utf8ToBytes(message)), key, { lowS: true }).toCompactHex());
}

function withKey<Result>(seed: Uint8Array, use: (key: Uint8Array) => Result): Result {
  const key = deriveMoxelEntropy({ seed, moxelId: MESSAGE_SIGNER_MOXEL_ID });
  try {
    return use(key);
  } finally {
    key.fill(0);
  }
}
