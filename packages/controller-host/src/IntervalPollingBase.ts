import { BaseController } from './BaseController';
import type { AnyMessenger } from './Messenger';
import { Poller } from './Poller';

const DEFAULT_INTERVAL_MS = 30_000;

/** A controller that repeats a step while somebody wants it: at once, then after each pause. */
export abstract class IntervalPollingBase<
  Name extends string,
  State extends object,
  ControllerMessenger extends AnyMessenger,
  Input,
> extends BaseController<Name, State, ControllerMessenger> {
  readonly #poller = new Poller(DEFAULT_INTERVAL_MS);

  /** One step of a run; the pause begins when it has ended. It must not fail. */
  protected abstract executePoll(input: Input): Promise<void>;

  /** Gives the token that stops this run. */
  startPolling(input: Input): symbol {
    return this.#poller.startPolling(() => this.executePoll(input));
  }

  stopPollingByPollingToken(token: symbol): void {
    this.#poller.stopPollingByPollingToken(token);
  }

  /** Counts from the next pause on. */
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
