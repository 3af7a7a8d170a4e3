import { wait } from '@nembra/controller-host';
import { SECOND } from '~/constants/time';

/** Tries again after a failure, so many times and with a pause that doubles each time. Fails as the last try did. */
export async function retryWithExponentialDelay<Result>(
  operation: () => Promise<Result>,
  retries: number,
  pauseMs = SECOND,
): Promise<Result> {
  try {
    return await operation();
  } catch (error) {
    if (retries <= 0) throw error;
  }
  await wait(pauseMs);
  return retryWithExponentialDelay(operation, retries - 1, pauseMs * 2);
}
