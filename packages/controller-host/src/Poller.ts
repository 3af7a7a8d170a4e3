type Poll = { run(): Promise<void>; timer?: ReturnType<typeof setTimeout> };

/** Repeats pieces of work. The pause begins when a run has ended, so runs of one piece never overlap. */
export class Poller {
  readonly #polls = new Map<symbol, Poll>();

  constructor(public intervalMs: number) {}

  /** Runs the work at once; it must not fail. Gives the token that stops it. */
  startPolling(run: () => Promise<void>): symbol {
    const token = Symbol();
    const poll: Poll = { run };
    const repeat = async () => {
      await poll.run();
      if (this.#polls.has(token)) poll.timer = setTimeout(repeat, this.intervalMs);
    };
    this.#polls.set(token, poll);
    void repeat();
    return token;
  }

  stopPollingByPollingToken(token: symbol): void {
    clearTimeout(this.#polls.get(token)?.timer);
    this.#polls.delete(token);
  }

  stopAllPolling(): void {
    for (const token of [...this.#polls.keys()]) this.stopPollingByPollingToken(token);
  }
}
