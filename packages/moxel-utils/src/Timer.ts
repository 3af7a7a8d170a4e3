type TimerStatus = 'stopped' | 'running' | 'paused' | 'finished';

/** Calls back once when its time has passed. Time in which it is paused counts only towards the longest wait, if any. */
export class Timer {
  status: TimerStatus = 'stopped';
  #remainingMs: number;
  #startedAt = 0;
  #handle: ReturnType<typeof setTimeout> | undefined;
  #callback: (() => void) | undefined;
  readonly #longestMs: number | undefined;
  #end: ReturnType<typeof setTimeout> | undefined;

  constructor(durationMs: number, longestMs?: number) {
    this.#remainingMs = durationMs;
    this.#longestMs = longestMs;
  }

  start(callback: () => void): void {
    if (this.status !== 'stopped') throw new Error('A timer starts once');
    this.#callback = callback;
    if (this.#longestMs !== undefined) this.#end = setTimeout(() => this.finish(), this.#longestMs);
    this.#run();
  }

  pause(): void {
    if (this.status !== 'running') return;
    clearTimeout(this.#handle);
    this.#remainingMs -= Date.now() - this.#startedAt;
    this.status = 'paused';
  }

  resume(): void {
    if (this.status === 'paused') this.#run();
  }

  /** Ends it without a call. */
  cancel(): void {
    clearTimeout(this.#handle);
    clearTimeout(this.#end);
    this.status = 'finished';
  }

  /** Ends it at once, as if its time had run out. */
  finish(): void {
    if (this.status === 'finished') return;
    this.cancel();
    this.#callback?.();
  }

  #run(): void {
    this.status = 'running';
    this.#startedAt = Date.now();
    this.#handle = setTimeout(() => this.finish(), Math.max(0, this.#remainingMs));
  }
}
