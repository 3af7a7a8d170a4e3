import type { RequestHandler } from '@nembra/moxel-sdk';
import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils';

/** Nothing else is signed, so that a signature can never stand for a payment or a sign-in elsewhere. */
const SIGNABLE_PREFIX = 'nembra:';

/** `entropySource` is the id of the keyring that holds the phrase. */
type Params = { entropySource: string; message?: string };

export const onRpcRequest: RequestHandler = async ({ origin, request: { method, params } }) => {
  if (origin !== 'nembra') throw new Error('Only the wallet may ask this Moxel');
  const { entropySource, message } = params as Params;
  switch (method) {
    case 'getPublicKey':
      return withKey(entropySource, (key) => bytesToHex(secp256k1.getPublicKey(key)));
    case 'signMessage':
      if (!message?.startsWith(SIGNABLE_PREFIX)) throw new Error('This Moxel does not sign such a text');
      // The same text always gets the same signature: r and s.
      return withKey(entropySource, (key) =>
        secp256k1.sign(sha256(utf8ToBytes(message)), key, { lowS: true }).toCompactHex(),
      );
    default:
      throw new Error('This Moxel has no such method');
  }
};

/** What people store under this key is lost if it ever becomes another one. */
async function withKey(source: string, use: (key: Uint8Array) => string): Promise<string> {
  const entropy = (await moxel.request({ method: 'moxel_getEntropy', params: { version: 1, source } })) as string;
  const key = hexToBytes(entropy.slice(2));
  try {
    return use(key);
  } finally {
    key.fill(0);
  }
}
