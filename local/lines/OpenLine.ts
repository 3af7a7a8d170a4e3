import { setTimeout as wait } from 'node:timers/promises';
import { SLOW_MS } from './conditions';

/** A socket or a streamed answer: it stays open, so each piece meets the condition of its own moment. */
export class OpenLine {
  #sent: Promise<void> = Promise.resolve();

  constructor(
    /** The scenario for a piece with these bytes. */
    readonly scenarioFor: (bytes: Buffer) => string,
    /** Ends it without a goodbye. */
    readonly cut: () => void,
  ) {}

  /** Delivers late or never where the condition says so, and always in order. */
  send(bytes: Buffer, deliver: () => void): Promise<void> {
    const scenario = this.scenarioFor(bytes);
    if (scenario === 'silent' || scenario === 'answer-lost') return this.#sent;
    const delay = scenario === 'slow' ? wait(SLOW_MS, undefined, { ref: false }) : undefined;
    this.#sent = Promise.all([this.#sent, delay]).then(deliver);
    return this.#sent;
  }

  /** Cuts it when the service has gone, and says whether it is still there. */
  survives(bytes: Buffer = Buffer.alloc(0)): boolean {
    const hasGone = ['down', 'failing'].includes(this.scenarioFor(bytes));
    if (hasGone) this.cut();
    return !hasGone;
  }
}
