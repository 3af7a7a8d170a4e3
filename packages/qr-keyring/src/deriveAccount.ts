/*
 * Computes addresses from a device's public keys alone, without asking the device. In `hd` mode
 * the first key serves all indexes, while otherwise the index picks a key from the list.
 */
import type { Hex } from '@nembra/primitives';
import { secp256k1 } from '@noble/curves/secp256k1';
import { hexToBytes } from '@noble/hashes/utils';
import { HDKey } from '@scure/bip32';
import { publicKeyToAddress } from 'viem/utils';
import { readPath } from './paths';
import type { QrDevice } from './records';

/** The address of the account at an index, and the path with which the device finds its key. */
export function deriveAccount({ mode, keys }: QrDevice, index: number): { address: Hex; path: string } {
  const key = keys[mode === 'hd' ? 0 : index];
  if (!key) throw new Error('The device has no account of this index');
  const { publicKey, chainCode, path, childrenPath } = key;
  const below = childrenPath.replace('*', String(index));
  const steps = readPath(below).map((step) => Number(step.index));
  // Without a chain code no child can be derived, so the key itself is the account's.
  const account = chainCode
    ? steps.reduce(
        (node, step) => node.deriveChild(step),
        new HDKey({ publicKey: hexToBytes(publicKey), chainCode: hexToBytes(chainCode) }),
      ).publicKey!
    : hexToBytes(publicKey);
  // An address is computed from the uncompressed point, while the key may be compressed.
  const point = secp256k1.ProjectivePoint.fromHex(account).toHex(false);
  return { address: publicKeyToAddress(`0x${point}`), path: below ? `${path}/${below}` : path };
}
