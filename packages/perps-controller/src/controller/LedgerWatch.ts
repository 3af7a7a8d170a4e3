import type { PerpsProvider } from '../types/provider';
import type { PerpsUserHistoryItem } from '../types/records';
import type { PerpsHost } from './host';
import { getPerpsNetwork, isInFlightOn } from './state';

const FIRST_DELAY_MS = 1_500;
const LONGEST_DELAY_MS = 20_000;
const CLOCK_TOLERANCE_MS = 26 * 3_600_000;

type Options = {
  getProvider(): PerpsProvider | null;
  onHistory(accountAddress: string, history: readonly PerpsUserHistoryItem[]): void;
};

/** Reads the exchange's ledger while deposits or withdrawals are pending, at growing intervals. */
export class LedgerWatch {
  readonly #host: PerpsHost;
  readonly #options: Options;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #delayMs = FIRST_DELAY_MS;

  constructor(host: PerpsHost, options: Options) {
    this.#host = host;
    this.#options = options;
  }

  /** Called for each new request and after each start. */
  start(): void {
    this.stop();
    this.#delayMs = FIRST_DELAY_MS;
    this.#schedule();
  }

  stop(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }

  get #requests() {
    const { depositRequests, withdrawalRequests } = this.#host.state;
    // The exchange does not know a deposit that still waits for approval.
    const sent = depositRequests.filter(({ status }) => status === 'bridging');
    return [...sent, ...withdrawalRequests].filter(
      (request) => isInFlightOn(request, this.#host.state) && request.accountAddress,
    );
  }

  #schedule(): void {
    // Without a provider, the next initialization starts the watch again.
    if (this.#requests.length === 0 || !this.#options.getProvider()) return;
    const timer = setTimeout(async () => {
      await this.#look();
      // The watch was restarted or stopped during the request.
      if (this.#timer !== timer) return;
      this.#delayMs = Math.min(this.#delayMs * 1.3, LONGEST_DELAY_MS);
      this.#schedule();
    }, this.#delayMs);
    this.#timer = timer;
  }

  async #look(): Promise<void> {
    const provider = this.#options.getProvider();
    if (!provider) return;
    const network = getPerpsNetwork(this.#host.state);
    const firstTimes = new Map<string, number>();
    for (const { accountAddress, timestamp, ledgerTime = timestamp - CLOCK_TOLERANCE_MS } of this.#requests) {
      const address = accountAddress.toLowerCase();
      firstTimes.set(address, Math.min(firstTimes.get(address) ?? ledgerTime, ledgerTime));
    }
    for (const [address, startTime] of firstTimes) {
      try {
        const params = { accountId: `eip155:1:${address}`, startTime, mustBeComplete: true };
        const history = await provider.getUserHistory(params);
        if (getPerpsNetwork(this.#host.state) === network) this.#options.onHistory(address, history);
      } catch {
        // A failed request says nothing about the money; the next one asks again.
      }
    }
  }
}
