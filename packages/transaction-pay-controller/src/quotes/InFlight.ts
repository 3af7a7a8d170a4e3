import { log } from './log';

/** The running quote update of each transaction. Only the newest one may write its result. */
export class InFlight {
  readonly #controllers = new Map<string, AbortController>();

  abortPreviousAndCreateController(transactionId: string): AbortController {
    this.abort(transactionId);
    const controller = new AbortController();
    this.#controllers.set(transactionId, controller);
    return controller;
  }

  abort(transactionId: string): void {
    const previous = this.#controllers.get(transactionId);
    this.#controllers.delete(transactionId);
    if (!previous || previous.signal.aborted) return;
    log('Aborting previous quote request', { transactionId });
    previous.abort(new Error('Superseded by newer quote request'));
  }

  clearControllerIfCurrent(transactionId: string, controller: AbortController): void {
    if (this.#controllers.get(transactionId) === controller) this.#controllers.delete(transactionId);
  }

  abortAll(): void {
    for (const transactionId of [...this.#controllers.keys()]) this.abort(transactionId);
  }
}
