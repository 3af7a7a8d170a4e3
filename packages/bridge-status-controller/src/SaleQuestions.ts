import { correctedNow } from '@nembra/controller-host';

/** An amount of a coin or token that an account sells. */
type Sale = { account: string; assetId: string; amount: bigint };

const MINUTE_MS = 60_000;
/** A request for the same sale within this time continues the earlier one, because quotes expire and are refreshed. */
const SAME_QUESTION_MS = 10 * MINUTE_MS;
/** Allows for inexact clocks of the chains. */
const CLOCK_TOLERANCE_MS = 5_000;

/** Remembers since when the user has seen quotes for a sale. Earlier sales were already visible in the balance. */
export class SaleQuestions {
  readonly #questions = new Map<string, { since: number; askedAt: number }>();

  /** Notes a request for quotes, and returns when the first one for this sale was made. */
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

  /** Call this after the sale: the next request for the same amount is a new one. */
  close(sale: Sale): void {
    this.#questions.delete(describe(sale));
  }

  /** Call this after the user was warned about an equal sale. If they sell anyway, only later sales count. */
  restart(sale: Sale): void {
    const now = correctedNow();
    this.#questions.set(describe(sale), { since: now + CLOCK_TOLERANCE_MS, askedAt: now });
  }
}

const describe = ({ account, amount, assetId }: Sale): string => [account, assetId, amount].join().toLowerCase();
