import type { PerpsNetwork } from '../types/records';

/** Steps that the user signs once before trading. */
export type PerpsSigningStep = 'unifiedAccount' | 'builderFee' | 'referral';
export type PerpsSigningAttempt = { attempted: boolean; success: boolean };

type Entry = Record<PerpsSigningStep, PerpsSigningAttempt> & {
  walletRegistered: { known: boolean; registered: boolean };
  timestamp: number;
};

/** Remembers per address and network what was signed, so that the user is asked at most once per app start. */
class SigningCache {
  readonly #entries = new Map<string, Entry>();

  getWalletRegistered(network: PerpsNetwork, user: string): Entry['walletRegistered'] | undefined {
    return this.#entries.get(keyOf(network, user))?.walletRegistered;
  }

  setWalletRegistered(network: PerpsNetwork, user: string, registered: boolean): void {
    this.#entryOf(network, user).walletRegistered = { known: true, registered };
  }

  getStep(network: PerpsNetwork, user: string, step: PerpsSigningStep): PerpsSigningAttempt {
    return this.#entries.get(keyOf(network, user))?.[step] ?? NOT_TRIED;
  }

  setStep(network: PerpsNetwork, user: string, step: PerpsSigningStep, attempt: PerpsSigningAttempt): void {
    this.#entryOf(network, user)[step] = attempt;
  }

  /** Deletes one address's entries, or all of them when the wallet is reset. */
  clear(network?: PerpsNetwork, user?: string): void {
    if (network && user) this.#entries.delete(keyOf(network, user));
    else this.#entries.clear();
  }

  #entryOf(network: PerpsNetwork, user: string): Entry {
    const key = keyOf(network, user);
    const entry = this.#entries.get(key) ?? {
      unifiedAccount: NOT_TRIED,
      builderFee: NOT_TRIED,
      referral: NOT_TRIED,
      walletRegistered: { known: false, registered: false },
      timestamp: Date.now(),
    };
    this.#entries.set(key, entry);
    return entry;
  }
}

const NOT_TRIED: PerpsSigningAttempt = Object.freeze({ attempted: false, success: false });

const keyOf = (network: PerpsNetwork, user: string): string => `${network}:${user.toLowerCase()}`;

export const PerpsSigningCache = new SigningCache();
export const TradingReadinessCache = PerpsSigningCache;
