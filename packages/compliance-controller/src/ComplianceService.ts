import { createServicePolicy, type FetchFunction, fetchJson } from '@nembra/controller-host';
import { isSameAddress } from '@nembra/primitives';
import * as v from 'valibot';
import type { ComplianceServiceMessenger, Verdict } from './types';

const TIMEOUT_MS = 10_000;

/** Asks the product's screening service which addresses are blocked. */
export class ComplianceService {
  readonly #url: string;
  readonly #fetch: FetchFunction;
  readonly #policy = createServicePolicy({ maxRetries: 1 });

  constructor({
    messenger,
    apiUrl,
    fetch,
  }: {
    messenger: ComplianceServiceMessenger;
    apiUrl: string;
    fetch: FetchFunction;
  }) {
    this.#url = `${apiUrl}/v1/wallets`;
    this.#fetch = fetch;
    messenger.registerMethodActionHandlers(this, ['checkWalletCompliance', 'checkWalletsCompliance']);
  }

  async checkWalletCompliance(address: string): Promise<Verdict> {
    const [verdict] = await this.checkWalletsCompliance([address]);
    if (!verdict) throw new Error('The screening has left out the address');
    return verdict;
  }

  /**
   * Returns a result for each address that the service knows. If it leaves one out, such as that of another chain, the
   * others must still be blocked.
   */
  async checkWalletsCompliance(addresses: string[]): Promise<Verdict[]> {
    const answer = await this.#policy.execute(() =>
      fetchJson(this.#url, {
        fetchFunction: this.#fetch,
        timeoutMs: TIMEOUT_MS,
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ addresses }),
      }),
    );
    const verdicts = v.parse(v.array(v.object({ address: v.string(), blocked: v.boolean() })), answer);
    return addresses.flatMap((address) => {
      const verdict = verdicts.find((one) => isSameAddress(one.address, address));
      return verdict ? { address, blocked: verdict.blocked } : [];
    });
  }
}
