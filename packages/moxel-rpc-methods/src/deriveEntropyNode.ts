import { deriveNode } from '@nembra/keyring-controller';
import type { Hex } from '@nembra/primitives';
import { ed25519 } from '@noble/curves/ed25519';
import { hmac } from '@noble/hashes/hmac';
import { sha512 } from '@noble/hashes/sha2';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils';
import { type Curve, Curves, type DerivationPath } from './derivationPaths';

/** A derived key with its path, in the form that a Moxel receives. */
export type EntropyNode = {
  curve: Curve;
  depth: number;
  index: number;
  privateKey: Hex;
  /** The compressed key; for Ed25519 its 32 bytes. */
  publicKey: Hex;
  chainCode: Hex;
};

export const toHex = (bytes: Uint8Array): Hex => `0x${bytesToHex(bytes)}`;

export function deriveEntropyNode(seed: Uint8Array, { path, curve }: DerivationPath): EntropyNode {
  const place = { curve, depth: path.length - 1, index: toIndex(path.at(-1)!) };
  if (curve === Curves.Ed25519) {
    const node = deriveEd25519(seed, path.slice(1).map(toIndex));
    const key = node.subarray(0, 32);
    const keys = {
      privateKey: toHex(key),
      publicKey: toHex(ed25519.getPublicKey(key)),
      chainCode: toHex(node.subarray(32)),
    };
    node.fill(0);
    return { ...place, ...keys };
  }
  const node = deriveNode(seed, path.join('/'));
  const keys = {
    privateKey: toHex(node.privateKey!),
    publicKey: toHex(node.publicKey!),
    chainCode: toHex(node.chainCode!),
  };
  node.wipePrivateData();
  return { ...place, ...keys };
}

const FIRST_HARDENED = 2 ** 31;

function toIndex(step: string): number {
  return Number.parseInt(step, 10) + (step.endsWith("'") ? FIRST_HARDENED : 0);
}

/** Returns the key and the chain code of SLIP-10. All steps of this curve are hardened. */
function deriveEd25519(seed: Uint8Array, indices: number[]): Uint8Array {
  let node = hmac(sha512, utf8ToBytes('ed25519 seed'), seed);
  for (const index of indices) {
    const data = concatBytes(Uint8Array.of(0), node.subarray(0, 32), toBytes(index));
    const next = hmac(sha512, node.subarray(32), data);
    data.fill(0);
    node.fill(0);
    node = next;
  }
  return node;
}

function toBytes(index: number): Uint8Array {
  const bytes = new Uint8Array(4);
  new DataView(bytes.buffer).setUint32(0, index);
  return bytes;
}
