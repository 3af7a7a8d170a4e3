type Work = (...args: unknown[]) => void;
type Timer = { at: number; work: () => void; everyMs?: number };

const FRAME_MS = 16;

/** The phone's timers. None runs by itself: code that waits calls `runNext`. */
export class Clock {
  now = 0;
  readonly #timers = new Map<number, Timer>();
  #lastId = 0;

  readonly later = (work: Work, ms = 0, ...args: unknown[]): number =>
    this.#add({ at: this.now + ms, work: () => work(...args) });

  readonly cancel = (id: number): void => void this.#timers.delete(id);

  readonly globals = {
    setTimeout: this.later,
    setInterval: (work: Work, ms = 0) => this.#add({ at: this.now + ms, work, everyMs: Math.max(ms, 1) }),
    requestAnimationFrame: (work: Work) => this.later(work, FRAME_MS, this.now + FRAME_MS),
    clearTimeout: this.cancel,
    clearInterval: this.cancel,
    cancelAnimationFrame: this.cancel,
    nativePerformanceNow: () => this.now,
  };

  /** Runs the next timer that is due by the deadline, and tells whether there was one. */
  runNext(deadline: number): boolean {
    const [next] = [...this.#timers].filter(([, { at }]) => at <= deadline).sort(([, a], [, b]) => a.at - b.at);
    this.now = Math.max(this.now, next ? next[1].at : deadline);
    if (!next) return false;
    const [id, timer] = next;
    if (timer.everyMs) timer.at = this.now + timer.everyMs;
    else this.#timers.delete(id);
    timer.work();
    return true;
  }

  #add(timer: Timer): number {
    this.#timers.set(++this.#lastId, timer);
    return this.#lastId;
  }
}
