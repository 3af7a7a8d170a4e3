import { HttpError } from './http';
import { isYoungerThan } from './isYoungerThan';
import { wait } from './wait';

export type ServicePolicyOptions = {
  /** The number of retries after a failure; 0 for none. */
  maxRetries?: number;
  /** Returns whether a failed task should be retried. Only such failures count towards opening the circuit. */
  retryFilterPolicy?: (error: unknown) => boolean;
  /** The number of consecutive failures that opens the circuit. */
  maxConsecutiveFailures?: number;
  /**
   * Returns whether a failure is of a kind that one broken moment causes in all running tasks. Such failures within a
   * second count as one.
   */
  isMomentary?: (error: unknown) => boolean;
  circuitBreakDurationMs?: number;
  /** A slower response counts as degraded. */
  degradedThresholdMs?: number;
  /** The delay before retry number `attempt`, which counts from 1. */
  backoffMs?: (attempt: number) => number;
};

export type ServicePolicy = {
  execute<Result>(task: () => Promise<Result>): Promise<Result>;
  /** Each of these returns a function that removes the listener. */
  onRetry(listener: (event: { error: unknown; attempt: number; delayMs: number }) => void): () => void;
  onBreak(listener: (event: { error: unknown }) => void): () => void;
  onDegraded(listener: (event: { error?: unknown; durationMs: number }) => void): () => void;
};

/** The circuit is open: the service has failed too often lately, and gets no requests for a while. */
export class BrokenCircuitError extends Error {
  override readonly name = 'BrokenCircuitError';

  constructor() {
    super('Execution prevented because the circuit breaker is open');
  }
}

const MOMENT_MS = 1_000;

/**
 * Runs the tasks of one service: retries temporary failures, and stops sending tasks to a service that keeps failing.
 */
export function createServicePolicy({
  maxRetries = 3,
  retryFilterPolicy = mayPass,
  maxConsecutiveFailures = (maxRetries + 1) * 3,
  isMomentary = () => false,
  circuitBreakDurationMs = 30_000,
  degradedThresholdMs = 5_000,
  backoffMs = exponentialBackoffMs,
}: ServicePolicyOptions = {}): ServicePolicy {
  const retryListeners = createListeners<{ error: unknown; attempt: number; delayMs: number }>();
  const breakListeners = createListeners<{ error: unknown }>();
  const degradedListeners = createListeners<{ error?: unknown; durationMs: number }>();
  let failuresInARow = 0;
  let openedAt: number | undefined;
  let momentStartedAt = 0;

  async function attemptOnce<Result>(task: () => Promise<Result>): Promise<Result> {
    if (openedAt !== undefined) {
      if (isYoungerThan(circuitBreakDurationMs, openedAt)) throw new BrokenCircuitError();
      // The first task after the pause tests the service; the others are refused until it has answered.
      openedAt = Date.now();
    }
    const startedAt = Date.now();
    try {
      const result = await task();
      failuresInARow = 0;
      openedAt = undefined;
      const durationMs = Date.now() - startedAt;
      if (durationMs > degradedThresholdMs) degradedListeners.tell({ durationMs });
      return result;
    } catch (error) {
      if (!retryFilterPolicy(error)) {
        // The service has answered, even though with an error.
        failuresInARow = 0;
        openedAt = undefined;
        throw error;
      }
      if (isMomentary(error)) {
        if (isYoungerThan(MOMENT_MS, momentStartedAt)) throw error;
        momentStartedAt = Date.now();
      }
      failuresInARow += 1;
      if (failuresInARow >= maxConsecutiveFailures) {
        openedAt = Date.now();
        if (failuresInARow === maxConsecutiveFailures) breakListeners.tell({ error });
      }
      throw error;
    }
  }

  async function execute<Result>(task: () => Promise<Result>): Promise<Result> {
    const startedAt = Date.now();
    for (let attempt = 1; ; attempt += 1) {
      try {
        return await attemptOnce(task);
      } catch (error) {
        if (error instanceof BrokenCircuitError || !retryFilterPolicy(error)) throw error;
        if (attempt > maxRetries) {
          degradedListeners.tell({ error, durationMs: Date.now() - startedAt });
          throw error;
        }
        const delayMs = backoffMs(attempt);
        retryListeners.tell({ error, attempt, delayMs });
        await wait(delayMs);
      }
    }
  }

  return { execute, onRetry: retryListeners.add, onBreak: breakListeners.add, onDegraded: degradedListeners.add };
}

function mayPass(error: unknown): boolean {
  return !(error instanceof HttpError) || error.httpStatus >= 500 || error.httpStatus === 429;
}

function exponentialBackoffMs(attempt: number): number {
  // The random part prevents that all phones retry at the same moment.
  return 500 * 2 ** (attempt - 1) * (0.5 + Math.random());
}

function createListeners<Event>() {
  const listeners = new Set<(event: Event) => void>();
  return {
    add(listener: (event: Event) => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    tell(event: Event) {
      for (const listener of [...listeners]) listener(event);
    },
  };
}
