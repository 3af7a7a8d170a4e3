import type { Hex } from '@nembra/primitives';
import { secp256k1 } from '@noble/curves/secp256k1';
import { hmac } from '@noble/hashes/hmac';
import { sha256 } from '@noble/hashes/sha2';
import { HDKey } from '@scure/bip32';
import { uint8ArrayToMnemonic } from '../mnemonic';
import { prepareCurve } from '../signing/prepareCurve';
import { publicKeyToAddress } from '../signing/sign';
import type { KeyringCrypto, MnemonicBytes } from '../types';

const EVM_ACCOUNTS_PATH = "m/44'/60'/0'/0";

/** "MOXL" as a number: a BIP-44 purpose that no chain or standard uses. */
export const MOXEL_ENTROPY_PURPOSE = 1297045580;

/** The BIP-44 path of a group's EVM account. */
export function getEvmDerivationPathForIndex(index: number): string {
  return `${EVM_ACCOUNTS_PATH}/${index}`;
}

/** The BIP-39 seed of a phrase without a passphrase. */
export function deriveSeed(mnemonic: MnemonicBytes, crypto: KeyringCrypto): Promise<Uint8Array> {
  return crypto.deriveKeyPbkdf2({
    password: uint8ArrayToMnemonic(mnemonic),
    salt: new TextEncoder().encode('mnemonic'),
    iterations: 2048,
    hash: 'SHA-512',
    lengthBytes: 64,
  });
}

export function deriveNode(seed: Uint8Array, path: string): HDKey {
  prepareCurve();
  return HDKey.fromMasterSeed(seed).derive(path);
}

export function deriveEvmAccountsNode(seed: Uint8Array): HDKey {
  return deriveNode(seed, EVM_ACCOUNTS_PATH);
}

export function getNodeAddress({ publicKey }: HDKey): Hex {
  return publicKeyToAddress(secp256k1.ProjectivePoint.fromHex(publicKey!).toRawBytes(false));
}

/** Returns the node's private key, after checking that it belongs to the signing account. */
export function copyNodeKey(node: HDKey, address: string): Uint8Array {
  if (getNodeAddress(node).toLowerCase() !== address.toLowerCase()) {
    throw new Error('The derived key is not the key of this account');
  }
  return Uint8Array.from(node.privateKey!);
}

/**
 * Derives 32 bytes for a Moxel from the phrase, different for each salt. They must never change: data encrypted with
 * them would be lost.
 */
export function deriveMoxelEntropy({
  seed,
  moxelId,
  salt = '',
}: {
  seed: Uint8Array;
  moxelId: string;
  salt?: string;
}): Uint8Array {
  return deriveEntropy(seed, [moxelId, salt]);
}

/** The wallet encrypts a Moxel's stored state with these bytes. The Moxel cannot derive them with any salt. */
export function deriveMoxelStateEntropy({ seed, moxelId }: { seed: Uint8Array; moxelId: string }): Uint8Array {
  return deriveEntropy(seed, [moxelId, '', 'state']);
}

function deriveEntropy(seed: Uint8Array, labels: string[]): Uint8Array {
  const node = deriveNode(seed, `m/${MOXEL_ENTROPY_PURPOSE}'`);
  const entropy = hmac(sha256, node.privateKey!, new TextEncoder().encode(JSON.stringify(labels)));
  node.wipePrivateData();
  return entropy;
}
