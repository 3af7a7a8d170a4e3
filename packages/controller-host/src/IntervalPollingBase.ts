import { BaseController } from './BaseController';
import type { AnyMessenger } from './Messenger';
import { Poller } from './Poller';

const DEFAULT_INTERVAL_MS = 30_000;

/** A controller that repeats a task while there are subscribers: at once, and then after each pause. */
export abstract class IntervalPollingBase<
  Name extends string,
  State extends object,
  ControllerMessenger extends AnyMessenger,
  Input,
> extends BaseController<Name, State, ControllerMessenger> {
  readonly #poller = new Poller(DEFAULT_INTERVAL_MS);

  /** Runs the task once; the pause begins when it has ended. It must not throw. */
  protected abstract executePoll(input: Input): Promise<void>;

  /** Returns the token that stops this polling. */
  startPolling(input: Input): symbol {
    return this.#poller.startPolling(() => this.executePoll(input));
  }

  stopPollingByPollingToken(token: symbol): void {
    this.#poller.stopPollingByPollingToken(token);
  }

  /** Applies from the next pause on. */
  setIntervalLength(intervalMs: number): void {
    this.#poller.intervalMs = intervalMs;
  }

  stopAllPolling(): void {
    this.#poller.stopAllPolling();
  }

  override destroy(): void {
    this.stopAllPolling();
    super.destroy();
  }
}
