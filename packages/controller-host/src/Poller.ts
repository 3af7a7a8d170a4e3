type Poll = { run(): Promise<void>; timer?: ReturnType<typeof setTimeout> };

/** Repeats tasks. The pause begins when a run has ended, so the runs of one task never overlap. */
export class Poller {
  readonly #polls = new Map<symbol, Poll>();

  constructor(public intervalMs: number) {}

  /** Runs the task at once, and then repeatedly; it must not throw. Returns the token that stops it. */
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
