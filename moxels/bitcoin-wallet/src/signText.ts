import { secp256k1 } from '@noble/curves/secp256k1';
import { sha256 } from '@noble/hashes/sha2';
import { bytesToHex, concatBytes, utf8ToBytes } from '@noble/hashes/utils';
import { CompactSize } from '@scure/btc-signer';

const PREFIX = 'Bitcoin Signed Message:\n';
/** The first byte names the type of address, and which of the possible keys has signed. */
const NATIVE_SEGWIT = 39;

/** The standard signature of wallets for text messages, in hex. */
export function signText(text: string, privateKey: Uint8Array): string {
  const part = (value: string) => {
    const bytes = utf8ToBytes(value);
    return concatBytes(CompactSize.encode(BigInt(bytes.length)), bytes);
  };
  const signature = secp256k1.sign(sha256(sha256(concatBytes(part(PREFIX), part(text)))), privateKey, { lowS: true });
  return bytesToHex(concatBytes(Uint8Array.of(NATIVE_SEGWIT + signature.recovery), signature.toCompactRawBytes()));
}
