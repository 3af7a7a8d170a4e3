import { HttpError, wait } from '@nembra/controller-host';
import { SECOND } from '~/constants/time';

const ATTEMPTS = 6;

/** Asks for half a minute until there is an answer, or a refusal: who has just paid may be without a network. */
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
