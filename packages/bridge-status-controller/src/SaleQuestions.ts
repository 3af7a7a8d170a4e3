import { correctedNow } from '@nembra/controller-host';

/** An amount of a coin or token that an account sells. */
type Sale = { account: string; assetId: string; amount: bigint };

const MINUTE_MS = 60_000;
/** A request for the same sale within this time continues the earlier one, because quotes expire and are refreshed. */
const SAME_QUESTION_MS = 10 * MINUTE_MS;
/** Allows for inexact clocks of the chains. */
const CLOCK_TOLERANCE_MS = 5_000;

/** `shownAt` and `askedAt` are times of the phone's clock. Sales count from `toleranceMs` after `shownAt`. */
type Question = { shownAt: number; askedAt: number; toleranceMs: number };

/** Remembers since when the user has seen quotes for a sale. Earlier sales were already visible in the balance. */
export class SaleQuestions {
  readonly #questions = new Map<string, Question>();

  /** Notes a request for quotes, and returns when the first one for this sale was made. */
  note(sale: Sale): number {
    const now = Date.now();
    for (const [key, { askedAt }] of this.#questions) {
      if (Math.abs(now - askedAt) > SAME_QUESTION_MS) this.#questions.delete(key);
    }
    const { shownAt, toleranceMs } = this.#questions.get(describe(sale)) ?? { shownAt: now, toleranceMs: 0 };
    this.#questions.set(describe(sale), { shownAt, toleranceMs, askedAt: now });
    return this.getStart(sale);
  }

  getStart(sale: Sale): number {
    const question = this.#questions.get(describe(sale));
    if (!question) return correctedNow() - SAME_QUESTION_MS;
    // The right time may be known only since the quotes arrived. The phone's clock tells how long ago the question was.
    return correctedNow() - Math.abs(Date.now() - question.shownAt) + question.toleranceMs;
  }

  /** Call this after the sale: the next request for the same amount is a new one. */
  close(sale: Sale): void {
    this.#questions.delete(describe(sale));
  }

  /** Call this after the user was warned about an equal sale. If they sell anyway, only later sales count. */
  restart(sale: Sale): void {
    const now = Date.now();
    this.#questions.set(describe(sale), { shownAt: now, askedAt: now, toleranceMs: CLOCK_TOLERANCE_MS });
  }
}

const describe = ({ account, amount, assetId }: Sale): string => [account, assetId, amount].join().toLowerCase();
