import type { RequestHandler } from '@nembra/moxel-sdk';
import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils';

/** Only messages with this prefix are signed, so that a signature can never be a payment or a sign-in elsewhere. */
const SIGNABLE_PREFIX = 'nembra:';

/** `entropySource` is the id of the recovery phrase's keyring. */
type Params = { entropySource: string; message?: string };

export const onRpcRequest: RequestHandler = async ({ origin, request: { method, params } }) => {
  if (origin !== 'nembra') throw new Error('Only the wallet may ask this Moxel');
  const { entropySource, message } = params as Params;
  switch (method) {
    case 'getPublicKey':
      return withKey(entropySource, (key) => bytesToHex(secp256k1.getPublicKey(key)));
    case 'signMessage':
      if (!message?.startsWith(SIGNABLE_PREFIX)) throw new Error('This Moxel does not sign such a text');
      // Returns r and s. The signature is always the same for the same text.
      return withKey(entropySource, (key) =>
        secp256k1.sign(sha256(utf8ToBytes(message)), key, { lowS: true }).toCompactHex(),
      );
    default:
      throw new Error('This Moxel has no such method');
  }
};

/** Users lose the data that are encrypted with this key if its derivation ever changes. */
async function withKey(source: string, use: (key: Uint8Array) => string): Promise<string> {
  const entropy = (await moxel.request({ method: 'moxel_getEntropy', params: { version: 1, source } })) as string;
  const key = hexToBytes(entropy.slice(2));
  try {
    return use(key);
  } finally {
    key.fill(0);
  }
}
