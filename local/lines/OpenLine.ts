import { setTimeout as wait } from 'node:timers/promises';
import { SLOW_MS } from './conditions';

/** A web socket or streamed answer. The current scenario applies to each message separately. */
export class OpenLine {
  #sent: Promise<void> = Promise.resolve();

  constructor(
    /** Returns the scenario for a message. */
    readonly scenarioFor: (bytes: Buffer) => string,
    /** Breaks the connection without a closing handshake. */
    readonly cut: () => void,
  ) {}

  /** Delivers messages in order, late or never if the scenario says so. */
  send(bytes: Buffer, deliver: () => void): Promise<void> {
    const scenario = this.scenarioFor(bytes);
    if (scenario === 'silent' || scenario === 'answer-lost') return this.#sent;
    const delay = scenario === 'slow' ? wait(SLOW_MS, undefined, { ref: false }) : undefined;
    this.#sent = Promise.all([this.#sent, delay]).then(deliver);
    return this.#sent;
  }

  /** Breaks the connection if the service is down. Returns whether it is still open. */
  survives(bytes: Buffer = Buffer.alloc(0)): boolean {
    const hasGone = ['down', 'failing'].includes(this.scenarioFor(bytes));
    if (hasGone) this.cut();
    return !hasGone;
  }
}
