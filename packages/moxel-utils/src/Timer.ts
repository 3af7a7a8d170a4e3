type TimerStatus = 'stopped' | 'running' | 'paused' | 'finished';

/** The longest wait, pauses included. It starts again if `isHeld` is true when it ends. */
type LongestWait = { ms: number; isHeld(): boolean };

/** Calls back once when its time is over. Pauses count only towards the longest wait, if there is one. */
export class Timer {
  status: TimerStatus = 'stopped';
  #remainingMs: number;
  #startedAt = 0;
  #handle: ReturnType<typeof setTimeout> | undefined;
  #callback: (() => void) | undefined;
  readonly #longest: LongestWait | undefined;
  #end: ReturnType<typeof setTimeout> | undefined;

  constructor(durationMs: number, longest?: LongestWait) {
    this.#remainingMs = durationMs;
    this.#longest = longest;
  }

  start(callback: () => void): void {
    if (this.status !== 'stopped') throw new Error('A timer starts once');
    this.#callback = callback;
    if (this.#longest) this.#limit(this.#longest);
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

  /** Stops the timer without calling back. */
  cancel(): void {
    clearTimeout(this.#handle);
    clearTimeout(this.#end);
    this.status = 'finished';
  }

  /** Calls back at once, as if the time were over. */
  finish(): void {
    if (this.status === 'finished') return;
    this.cancel();
    this.#callback?.();
  }

  #limit(longest: LongestWait): void {
    this.#end = setTimeout(() => (longest.isHeld() ? this.#limit(longest) : this.finish()), longest.ms);
  }

  #run(): void {
    this.status = 'running';
    this.#startedAt = Date.now();
    this.#handle = setTimeout(() => this.finish(), Math.max(0, this.#remainingMs));
  }
}
