import { hmac } from '@noble/hashes/hmac';
import { sha512 } from '@noble/hashes/sha2';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils';
import { base64 } from '@scure/base';
import { createCpaceShare, deriveCpaceKey, withLengths } from './cpace';
import { isSameText } from './envelopes';

const TRIES = 3;
const CONTEXT = utf8ToBytes('nembra:pairing');

/** Each side's view of the session and of both keys. If the views differ, so do the proofs. */
export type PairedKeys = { sessionId: string; walletKeyB64: string; otherKeyB64: string };
export type CodeProof = { shareB64: string; proofB64: string };

/**
 * The wallet's side of the exchange that proves that the user has typed the shown code on the other device. The code
 * itself is never sent. Each attempt needs a new share, so an attacker can test only one code per attempt.
 */
export class CodeExchange {
  readonly code = createCode();
  readonly #keys: PairedKeys;
  #triesLeft = TRIES;
  #own: ReturnType<typeof createShare> | undefined;

  constructor(keys: PairedKeys) {
    this.#keys = keys;
  }

  /** The share for the next attempt. Undefined if none is left. */
  nextShare(): string | undefined {
    if (this.#triesLeft === 0) return undefined;
    this.#triesLeft -= 1;
    this.#own = createShare(this.code, this.#keys);
    return base64.encode(this.#own.share);
  }

  /** Returns the wallet's proof if the other side has proved that it knows the code. */
  check({ shareB64, proofB64 }: Partial<CodeProof>): string | undefined {
    const own = this.#own;
    this.#own = undefined;
    if (!own || !shareB64 || !proofB64) return undefined;
    try {
      const peerShare = base64.decode(shareB64);
      const shares = { scalar: own.scalar, peerShare, walletShare: own.share, otherShare: peerShare };
      const proofs = deriveProofs(this.#keys, shares);
      return isSameText(proofs.other, proofB64) ? proofs.wallet : undefined;
    } catch {
      // The share is not a point on the curve.
      return undefined;
    }
  }
}

/** The other side's answer to the wallet's share, for the code that the user typed. */
export function answerCodeShare(
  code: string,
  walletShareB64: string,
  keys: PairedKeys,
): CodeProof & { isProvenBy(walletProofB64: string): boolean } {
  const { scalar, share } = createShare(code, keys);
  const walletShare = base64.decode(walletShareB64);
  const proofs = deriveProofs(keys, { scalar, peerShare: walletShare, walletShare, otherShare: share });
  return {
    shareB64: base64.encode(share),
    proofB64: proofs.other,
    isProvenBy: (walletProofB64) => isSameText(proofs.wallet, walletProofB64),
  };
}

function createShare(code: string, { sessionId }: PairedKeys) {
  return createCpaceShare({ password: utf8ToBytes(code), context: CONTEXT, sessionId: utf8ToBytes(sessionId) });
}

function deriveProofs(
  { sessionId, walletKeyB64, otherKeyB64 }: PairedKeys,
  shares: { scalar: bigint; peerShare: Uint8Array; walletShare: Uint8Array; otherShare: Uint8Array },
): { wallet: string; other: string } {
  const id = utf8ToBytes(sessionId);
  const wallet = { share: shares.walletShare, data: base64.decode(walletKeyB64) };
  const other = { share: shares.otherShare, data: base64.decode(otherKeyB64) };
  const { scalar, peerShare } = shares;
  const key = deriveCpaceKey({ scalar, peerShare, sessionId: id, initiator: wallet, responder: other });
  const proofKey = sha512(concatBytes(utf8ToBytes('CPaceMac'), id, key));
  const prove = ({ share, data }: typeof wallet) => base64.encode(hmac(sha512, proofKey, withLengths(share, data)));
  return { wallet: prove(wallet), other: prove(other) };
}

function createCode(): string {
  const [number = 0] = crypto.getRandomValues(new Uint32Array(1));
  return String(number % 1_000_000).padStart(6, '0');
}
