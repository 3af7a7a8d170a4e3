import { createServicePolicy, type FetchFunction, fetchJson } from '@nembra/controller-host';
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
    return (await this.checkWalletsCompliance([address]))[0]!;
  }

  /**
   * Returns a result for each address. Throws when one is missing: an address must not pass only because there is no
   * result.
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
    const VerdictsSchema = v.array(v.object({ address: v.string(), blocked: v.boolean() }));
    const verdicts = new Map(v.parse(VerdictsSchema, answer).map((verdict) => [verdict.address, verdict]));
    return addresses.map((address) => {
      const verdict = verdicts.get(address);
      if (!verdict) throw new Error('The screening has left out an address');
      return verdict;
    });
  }
}
