export type Task = () => unknown;

type Timer = { dueAt: number; task: Task; everyMs?: number };

const BEAT_MS = 50;

/** The simulated clock of the local back ends. It runs like the machine's, and can be moved ahead. */
export class Clock {
  readonly #timers = new Set<Timer>();
  #aheadMs = 0;
  #beat: NodeJS.Timeout | undefined;
  #leaps = 0;
  #isStopped = false;

  get hasMoved(): boolean {
    return this.#aheadMs > 0;
  }

  now(): number {
    return Date.now() + this.#aheadMs;
  }

  /** Sets a timer, and returns a function that cancels it. */
  set({ inMs, ...rest }: { inMs: number; task: Task; everyMs?: number }): () => void {
    const timer = { dueAt: this.now() + inMs, ...rest };
    if (!this.#isStopped) {
      this.#timers.add(timer);
      this.#beat ??= setInterval(() => this.#leaps === 0 && this.#runWhatIsDue(), BEAT_MS);
    }
    return () => void this.#timers.delete(timer);
  }

  /** Moves the clock, waits for `bringAlong`, which moves the chains' clocks, and runs all due timers. */
  async move(byMs: number, bringAlong: () => Promise<void>): Promise<void> {
    this.#leaps++;
    this.#aheadMs += byMs;
    await bringAlong().finally(() => this.#leaps--);
    await this.#runWhatIsDue();
  }

  /** Runs due timers in order. A repeating timer runs once, however far the clock has moved. */
  async #runWhatIsDue(): Promise<void> {
    const due = [...this.#timers]
      .filter(({ dueAt }) => dueAt <= this.now())
      .sort((one, other) => one.dueAt - other.dueAt);
    // Mark the timers as running: the next tick can come before they end.
    for (const timer of due) timer.dueAt = Number.POSITIVE_INFINITY;
    for (const timer of due) {
      if (!this.#timers.has(timer)) continue;
      try {
        await timer.task();
      } catch (error) {
        if (!this.#isStopped) console.error(error);
      }
      if (timer.everyMs === undefined) this.#timers.delete(timer);
      else timer.dueAt = this.now() + timer.everyMs;
    }
  }

  stop(): void {
    this.#isStopped = true;
    clearInterval(this.#beat);
    this.#timers.clear();
  }
}
