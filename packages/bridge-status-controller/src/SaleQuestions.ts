import { correctedNow } from '@nembra/controller-host';
import { formatChainIdToHex, type Hex, isNativeAddress, ZERO_ADDRESS } from '@nembra/primitives';

/** So much of a token, out of an account. */
type Sale = { account: string; chainId: string; token: string; amount: bigint };

const MINUTE_MS = 60_000;
/** What is asked again within this time is the same question. The quotes for it run out and are renewed. */
const SAME_QUESTION_MS = 10 * MINUTE_MS;
/** The clocks of chains are not exact. */
const CLOCK_TOLERANCE_MS = 5_000;

/** Since when the user has been looking at quotes for a sale. What was sold before, the balances had told him. */
export class SaleQuestions {
  readonly #questions = new Map<string, { since: number; askedAt: number }>();

  /** Tells since when the question is open. */
  note(sale: Sale): number {
    const now = correctedNow();
    for (const [key, { askedAt }] of this.#questions) {
      if (Math.abs(now - askedAt) > SAME_QUESTION_MS) this.#questions.delete(key);
    }
    const since = this.#questions.get(describe(sale))?.since ?? now;
    this.#questions.set(describe(sale), { since, askedAt: now });
    return since;
  }

  getStart(sale: Sale): number {
    return this.#questions.get(describe(sale))?.since ?? correctedNow() - SAME_QUESTION_MS;
  }

  /** The user has sold: the next question for as much is a new one. */
  close(sale: Sale): void {
    this.#questions.delete(describe(sale));
  }

  /** The user has been told what was sold until now. When he sells all the same, only what is sold from now on counts. */
  restart(sale: Sale): void {
    const now = correctedNow();
    this.#questions.set(describe(sale), { since: now + CLOCK_TOLERANCE_MS, askedAt: now });
  }
}

const describe = ({ account, amount, chainId, token }: Sale): string =>
  [account, formatChainIdToHex(chainId), isNativeAddress(token as Hex) ? ZERO_ADDRESS : token, amount]
    .join()
    .toLowerCase();
