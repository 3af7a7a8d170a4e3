import { wait } from '@nembra/controller-host';
import { SECOND } from '~/constants/time';

/** Retries a failed operation with pauses that double each time. Rejects with the error of the last try. */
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
