/*
 * Turns requests from sites into something the wallet can show, sign or answer. Message signing
 * and transaction signing sign nothing themselves: the first returns a callback that takes the key
 * later, the second a plan plus a function that picks the signature out of the signed result.
 * Verifying needs no key and answers at once. Params arrive unchecked, so each path tests its own
 * fields and throws on a wrong type.
 */
import type { Chain, Plan, SiteCall, SiteRequest } from '@nembra/chain-moxel';
import { TrxMethod } from '@nembra/keyring-records';
import { secp256k1 } from '@noble/curves/secp256k1';
import { keccak_256 } from '@noble/hashes/sha3';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils';
import { base64 } from '@scure/base';
import { addressOfKey } from './addresses';
import { getSignature, readExpiration, signHash } from './transactions';

type Params = { message?: unknown; signature?: unknown; transaction?: { rawDataHex?: unknown } };

/** The methods for sites. Messages are Base64, signatures and transactions are hex. */
export function createSiteMethods(read: (text: string, call: SiteCall) => Promise<Plan>): Chain['siteMethods'] {
  const signMessage = async ({ params }: SiteCall): Promise<SiteRequest> => {
    const bytes = readMessage(params as Params);
    return {
      kind: 'message',
      text: toText(bytes),
      sign: (key) => ({ signature: `0x${bytesToHex(signHash(hashMessage(bytes), key))}` }),
    };
  };
  return {
    [TrxMethod.SignMessage]: signMessage,
    [TrxMethod.SignMessageV2]: signMessage,
    async [TrxMethod.VerifyMessageV2]({ params }) {
      const { signature } = params as Params;
      if (typeof signature !== 'string') throw new Error('Expected a signature');
      return { kind: 'answer', result: recoverSigner(readMessage(params as Params), signature) };
    },
    async [TrxMethod.SignTransaction](call) {
      const { transaction } = call.params as Params;
      const text = transaction?.rawDataHex;
      // Whole bytes in hex without a 0x prefix: "0a02" passes, while "", "0a0" and "0x0a" are
      // refused before anything is read.
      if (typeof text !== 'string' || !/^([\da-f]{2})+$/i.test(text))
        throw new Error('Expected the raw data of a transaction');
      // The site sends the transaction itself, so it must stay unchanged.
      const plan = { ...(await read(text, call)), validUntil: readExpiration(text) };
      return {
        kind: 'transaction',
        plan,
        isSent: false,
        answer: (signed) => ({ signature: getSignature(signed.text) }),
      };
    },
  };
}

function readMessage({ message }: Params): Uint8Array {
  if (typeof message !== 'string') throw new Error('Expected a message in Base64');
  return base64.decode(message);
}

/** The prefix makes sure that the signed data can never be a transaction. */
export function hashMessage(bytes: Uint8Array): Uint8Array {
  return keccak_256(concatBytes(utf8ToBytes(`\x19TRON Signed Message:\n${bytes.length}`), bytes));
}

function recoverSigner(message: Uint8Array, signature: string): string {
  const bytes = hexToBytes(signature.replace(/^0x/, ''));
  // Accepts both forms of the last byte: 27 or 28, as `signHash` writes it, and a bare 0 or 1. 28
  // % 27 and 1 % 27 both give 1.
  const recovery = bytes[64]! % 27;
  const signed = secp256k1.Signature.fromCompact(bytes.slice(0, 64)).addRecoveryBit(recovery);
  return addressOfKey(signed.recoverPublicKey(hashMessage(message)).toRawBytes(true));
}

function toText(bytes: Uint8Array): string {
  try {
    // Without `fatal`, invalid bytes would turn into replacement characters, and the user would
    // see a text that differs from what is signed.
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return `0x${bytesToHex(bytes)}`;
  }
}
