import { HttpError, wait } from '@nembra/controller-host';
import { SECOND } from '~/constants/time';

const ATTEMPTS = 6;

/**
 * Retries for half a minute until there is an answer or a refusal, because the phone may be offline just after the
 * payment.
 */
export async function keepAsking<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await ask();
    } catch (error) {
      const isRefused = error instanceof HttpError && error.httpStatus < 500;
      if (isRefused || attempt === ATTEMPTS) throw error;
      await wait(attempt * 2 * SECOND);
    }
  }
}
