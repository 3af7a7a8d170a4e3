/*
 * Subscribes to the kit's session state on construction and passes on the device's status as a
 * boolean. An error, thrown or emitted, counts as disconnected and leads to another attempt; a
 * completed stream counts as disconnected too, but is not restarted. After `stop` no change is
 * reported and no retry is scheduled.
 */
import type { DeviceManagementKit } from '@ledgerhq/device-management-kit';

const MOST_RETRIES = 10;
const FIRST_WAIT_MS = 1000;
const LONGEST_WAIT_MS = 30_000;
/** The kit's value for a disconnected device. */
const NOT_CONNECTED = 'NOT CONNECTED';

/**
 * Reports each change between connected and disconnected. The kit's own subscription may fail, and is then started
 * again.
 */
export class SessionMonitor {
  readonly #options: { kit: DeviceManagementKit; sessionId: string; onChange(isConnected: boolean): void };
  #last: boolean | undefined;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #watch: { unsubscribe(): void } | undefined;
  #isStopped = false;

  constructor(options: { kit: DeviceManagementKit; sessionId: string; onChange(isConnected: boolean): void }) {
    this.#options = options;
    this.#start(0);
  }

  stop(): void {
    this.#isStopped = true;
    clearTimeout(this.#timer);
    this.#watch?.unsubscribe();
  }

  #start(attempt: number): void {
    const { kit, sessionId } = this.#options;
    const fail = () => {
      this.#tell(false);
      if (this.#isStopped || attempt >= MOST_RETRIES) return;
      // The wait doubles from 1 second: 1, 2, 4, 8, 16, then 30 instead of 32. `attempt` starts at
      // 0, so the monitor gives up after ten retries.
      this.#timer = setTimeout(() => this.#start(attempt + 1), Math.min(FIRST_WAIT_MS * 2 ** attempt, LONGEST_WAIT_MS));
    };
    try {
      this.#watch = kit.getDeviceSessionState({ sessionId }).subscribe({
        next: ({ deviceStatus }) => this.#tell(deviceStatus !== NOT_CONNECTED),
        error: fail,
        complete: () => this.#tell(false),
      });
    } catch {
      fail();
    }
  }

  #tell(isConnected: boolean): void {
    if (this.#isStopped || isConnected === this.#last) return;
    this.#last = isConnected;
    this.#options.onChange(isConnected);
  }
}
