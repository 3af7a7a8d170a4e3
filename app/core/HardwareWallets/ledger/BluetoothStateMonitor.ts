import { withTimeLimit } from '@nembra/controller-host';
import { bluetooth } from '~/platform/bluetooth';

/** A phone reports its Bluetooth state within moments. After this time it counts as having none. */
const LONGEST_WAIT_MS = 5000;

/** Tracks whether Bluetooth is on. */
export class BluetoothStateMonitor {
  hasReceivedInitialState = false;
  isOn = false;
  readonly #listeners = new Set<(isOn: boolean) => void>();
  readonly #stop: () => void;

  constructor() {
    this.#stop = bluetooth.watchState((isOn) => {
      this.hasReceivedInitialState = true;
      this.isOn = isOn;
      for (const listener of [...this.#listeners]) listener(isOn);
    });
  }

  async waitForInitialState(): Promise<void> {
    if (this.hasReceivedInitialState) return;
    let stop = () => {};
    const told = new Promise<void>((resolve) => {
      stop = this.subscribe(() => resolve());
    });
    await withTimeLimit(told, LONGEST_WAIT_MS, () => undefined);
    stop();
  }

  subscribe(listener: (isOn: boolean) => void): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  destroy(): void {
    this.#listeners.clear();
    this.#stop();
  }
}
