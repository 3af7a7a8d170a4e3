/*
 * Decides when accounts are reported and remembers which ones were. Unlocking, a new account or a
 * submitted transaction starts a timer, and its end starts a run. The run groups unreported
 * accounts by recovery phrase, gets a nonce and a signature for each, submits them in batches and
 * then stores their ids. Locking, erasing and destroying stop both the timer and the run. A failed
 * batch stays unrecorded, so a later run picks it up.
 */
import type { AccountId } from '@nembra/accounts-controller';
import { BaseController } from '@nembra/controller-host';
import type { InternalAccount } from '@nembra/primitives';
import { canProveOwnership } from './ProofOfOwnershipService';
import type { ProfileMetricsControllerMessenger, ProfileMetricsControllerState, ProvenAccount } from './types';

/** Accounts are often added one after another, so wait to send them together. */
const GATHERING_MS = 10_000;
/**
 * For 120 accounts of one phrase, #run submits 50, 50 and 20.
 */
const MOST_ACCOUNTS_AT_ONCE = 50;

/**
 * The ids are persisted, so that a restart does not report all accounts again.
 */
const metadata = {
  submittedAccountIds: { persist: true, includeInStateLogs: false, includeInDebugSnapshot: false, usedInUi: false },
};

export const getDefaultProfileMetricsControllerState = (): ProfileMetricsControllerState => ({
  submittedAccountIds: [],
});

export type ProfileMetricsControllerOptions = {
  messenger: ProfileMetricsControllerMessenger;
  state?: Partial<ProfileMetricsControllerState>;
  /** If false, nothing is sent or signed. */
  assertUserOptedIn(): boolean;
  getKestlyticsId(): string;
  initialDelayDuration: number;
};

/** Reports each account to the back end once, with a proof of ownership. */
export class ProfileMetricsController extends BaseController<
  'ProfileMetricsController',
  ProfileMetricsControllerState,
  ProfileMetricsControllerMessenger
> {
  readonly #options: ProfileMetricsControllerOptions;
  /**
   * The initial delay counts from here and not from the first unlock.
   */
  readonly #startedAt = Date.now();
  #timer: ReturnType<typeof setTimeout> | undefined;
  /**
   * Changed only by events and destroy, so nothing is scheduled before the first unlock event.
   */
  #isUnlocked = false;
  /** The current report. It is aborted when the wallet is locked or erased: the next wallet has another profile. */
  #running: AbortController | undefined;

  constructor(options: ProfileMetricsControllerOptions) {
    const { messenger, state } = options;
    super({
      name: 'ProfileMetricsController',
      metadata,
      messenger,
      state: { ...getDefaultProfileMetricsControllerState(), ...state },
    });
    this.#options = options;
    messenger.subscribe('KeyringController:unlock', () => {
      this.#isUnlocked = true;
      this.#schedule();
    });
    messenger.subscribe('KeyringController:lock', () => {
      this.#isUnlocked = false;
      this.#stop();
    });
    messenger.subscribe('AccountsController:accountAdded', () => this.#schedule());
    messenger.subscribe('AccountsController:accountRemoved', (accountId) => this.#forget(accountId));
    // Retry failed reports while the user is using the wallet.
    messenger.subscribe('TransactionController:transactionSubmitted', () => this.#schedule());
  }

  /**
   * Stops first: a report that went on could add ids of the old wallet to the fresh state.
   */
  clearState(): void {
    this.#stop();
    this.update(() => getDefaultProfileMetricsControllerState());
  }

  override destroy(): void {
    // Without this, a later event could start a timer again.
    this.#isUnlocked = false;
    this.#stop();
    super.destroy();
  }

  /**
   * Also gives up the reference to the run, so that a new one can start without waiting for the
   * old one to end.
   */
  #stop(): void {
    clearTimeout(this.#timer);
    this.#running?.abort();
    this.#running = undefined;
  }

  #schedule(): void {
    if (!this.#isUnlocked) return;
    // With an initial delay of 60 s, a trigger 5 s after the start waits for the remaining 55 s.
    // After two minutes the rest is negative and the gathering time of 10 s applies. The outer
    // minimum keeps the wait within the initial delay, so a delay of 0 means no wait.
    const untilFirstMs = this.#startedAt + this.#options.initialDelayDuration - Date.now();
    // Each trigger restarts the wait, so accounts that are added in quick succession share one
    // run.
    clearTimeout(this.#timer);
    this.#timer = setTimeout(
      () => this.#run(),
      Math.min(this.#options.initialDelayDuration, Math.max(untilFirstMs, GATHERING_MS)),
    );
  }

  async #run(): Promise<void> {
    // Two runs at once would both find the same accounts unreported and send them twice.
    if (this.#running) return;
    const running = new AbortController();
    this.#running = running;
    try {
      // The groups are collected once, before the first request. Batches go out one after another,
      // and the first failure ends the run.
      for (const [entropySource, accounts] of this.#gather()) {
        for (let first = 0; first < accounts.length; first += MOST_ACCOUNTS_AT_ONCE) {
          await this.#submit(accounts.slice(first, first + MOST_ACCOUNTS_AT_ONCE), entropySource, running.signal);
        }
      }
    } catch {
      // The missing accounts are sent at the next opportunity.
    } finally {
      // After #stop, a newer run may already be stored here. An old run that ends late must not
      // remove it.
      if (this.#running === running) this.#running = undefined;
    }
  }

  /** The accounts that the back end does not know yet, by recovery phrase. */
  #gather(): Map<string | undefined, InternalAccount[]> {
    const { accounts } = this.messenger.call('AccountsController:getState').internalAccounts;
    const bySource = new Map<string | undefined, InternalAccount[]>();
    for (const account of Object.values(accounts)) {
      if (this.state.submittedAccountIds.includes(account.id)) continue;
      if (!canProveOwnership(account)) continue;
      // Accounts without a source share the group under undefined. Groups stay apart because the
      // source selects the profile for the whole request.
      const source = account.options.entropySource as string | undefined;
      bySource.set(source, [...(bySource.get(source) ?? []), account]);
    }
    return bySource;
  }

  async #submit(accounts: InternalAccount[], entropySource: string | undefined, signal: AbortSignal): Promise<void> {
    // Asked again after each wait, since the user can lock the wallet or withdraw consent in the
    // meantime.
    const mayGoOn = () => !signal.aborted && this.#options.assertUserOptedIn();
    if (!mayGoOn()) return;
    const identifiers = accounts.map(({ address }) => address);
    const nonces = await this.messenger.call('ProfileMetricsService:fetchNonces', identifiers, entropySource, signal);
    const proven: ProvenAccount[] = [];
    for (const account of accounts) {
      if (!mayGoOn()) return;
      // Present for each address: fetchNonces throws if the answer lacks one.
      const nonce = nonces.get(account.address)!;
      const signature = await this.messenger.call('ProofOfOwnershipService:sign', account, nonce);
      proven.push({ address: account.address, scopes: account.scopes, proof: { nonce, signature } });
    }
    if (!mayGoOn()) return;
    const kestlyticsId = this.#options.getKestlyticsId();
    const metrics = { kestlyticsId, entropySource, accounts: proven };
    await this.messenger.call('ProfileMetricsService:submitMetrics', metrics, signal);
    // The wallet may have been locked or erased during the request. Its ids must not enter a state
    // that was cleared since then.
    if (signal.aborted) return;
    // Reached only after the submission succeeded. Until then the ids are missing from the list,
    // and #gather returns the accounts again.
    this.update((state) => {
      state.submittedAccountIds.push(...accounts.map(({ id }) => id));
    });
  }

  /**
   * Keeps the list free of removed accounts. One that returns with the same id is reported again.
   */
  #forget(accountId: AccountId): void {
    this.update((state) => {
      state.submittedAccountIds = state.submittedAccountIds.filter((id) => id !== accountId);
    });
  }
}
