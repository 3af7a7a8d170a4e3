import { hmac } from '@noble/hashes/hmac';
import { sha512 } from '@noble/hashes/sha2';
import { concatBytes, utf8ToBytes } from '@noble/hashes/utils';
import { base64 } from '@scure/base';
import { createCpaceShare, deriveCpaceKey, withLengths } from './cpace';
import { isSameText } from './envelopes';

const TRIES = 3;
const CONTEXT = utf8ToBytes('nembra:pairing');

/** The two sides, with the keys by which each believes to reach the other. Other keys lead to other proofs. */
export type PairedKeys = { sessionId: string; walletKeyB64: string; otherKeyB64: string };
export type CodeProof = { shareB64: string; proofB64: string };

/**
 * The wallet's end of the exchange by which two devices find out that their user has carried one code from one to the
 * other. The code itself never travels. Each try has a share of its own, so that a stranger can test only as many codes.
 */
export class CodeExchange {
  readonly code = createCode();
  readonly #keys: PairedKeys;
  #triesLeft = TRIES;
  #own: ReturnType<typeof createShare> | undefined;

  constructor(keys: PairedKeys) {
    this.#keys = keys;
  }

  /** A share for the next try, if there is one. */
  nextShare(): string | undefined {
    if (this.#triesLeft === 0) return undefined;
    this.#triesLeft -= 1;
    this.#own = createShare(this.code, this.#keys);
    return base64.encode(this.#own.share);
  }

  /** Gives the wallet's proof, if the other side has proven that it knows the code. */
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
      // It is no point of the curve.
      return undefined;
    }
  }
}

/** The other side's answer to the wallet's share, from the code that its user has typed. */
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
