import { type Hex, isHex } from '@nembra/primitives';
import type { PredictSigner, PredictTypedData } from '../types/signer';

export async function signTypedData(signer: PredictSigner, data: PredictTypedData): Promise<Hex> {
  return readSignature(await signer.signTypedMessage({ data, from: signer.address }, 'V4'));
}

export function readSignature(signature: string): Hex {
  if (!isHex(signature) || signature.length !== 132) throw new Error('Invalid signature');
  return signature;
}

/** A whole number below 2^53, which JSON represents exactly. */
export function drawSalt(): number {
  const [high = 0, low = 0] = crypto.getRandomValues(new Uint32Array(2));
  return (high % 2 ** 21) * 2 ** 32 + low;
}
