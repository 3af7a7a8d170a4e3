import { Mutex, type TraceFunction, withTimeLimit } from '@nembra/controller-host';
import { type AccountWalletId, AccountWalletType } from '../types';
import type { BackupAndSyncContext } from './createBackupAndSyncContext';
import { syncWallet } from './syncWallet';

export const TraceName = { AccountSyncFull: 'Multichain Account Syncing - Full' } as const;

/** Waits for further changes: users often rename or add several accounts in a row. */
const QUEUE_DELAY_MS = 500;
/** The longest time that restoring a wallet waits for the first sync. */
const FIRST_PASS_LIMIT_MS = 3_000;

/** Syncs names, flags and groups of entropy wallets with the user storage, one wallet at a time. */
export class BackupAndSyncService {
  readonly #context: BackupAndSyncContext;
  readonly #trace: TraceFunction;
  readonly #onPass: (isInProgress: boolean) => void;
  readonly #turns = new Mutex();
  readonly #queue = new Set<AccountWalletId>();
  #timer: ReturnType<typeof setTimeout> | undefined;
  #pass: Promise<void> | undefined;
  #hasSyncedOnce = false;

  constructor({
    context,
    trace,
    onPass,
  }: {
    context: BackupAndSyncContext;
    trace: TraceFunction;
    onPass: (isInProgress: boolean) => void;
  }) {
    this.#context = context;
    this.#trace = trace;
    this.#onPass = onPass;
  }

  /** Syncs all entropy wallets. Calls during a sync share it. Does nothing while syncing is switched off. */
  syncAll(): Promise<void> {
    if (!this.#isEnabled()) return Promise.resolve();
    if (this.#pass) return this.#pass;
    const pass = this.#trace({ name: TraceName.AccountSyncFull }, () => this.#syncWallets()).finally(() => {
      if (this.#pass === pass) this.#pass = undefined;
    });
    this.#pass = pass;
    return pass;
  }

  /**
   * Waits for the first sync. It never throws and has a time limit, so that a wallet can be restored without the back
   * end.
   */
  async syncAtLeastOnce(): Promise<void> {
    if (this.#hasSyncedOnce) return;
    const pass = this.syncAll().catch(() => undefined);
    await withTimeLimit(pass, FIRST_PASS_LIMIT_MS, () => undefined);
  }

  /** Soon stores a change of a wallet or its groups. If that fails, the next sync stores it. */
  enqueue(walletId: AccountWalletId): void {
    if (!this.#isEnabled()) return;
    this.#queue.add(walletId);
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.#drain(), QUEUE_DELAY_MS);
  }

  /** Drops queued changes. The next call of `syncAll` starts a new sync. */
  stop(): void {
    clearTimeout(this.#timer);
    this.#pass = undefined;
    this.#queue.clear();
    this.#hasSyncedOnce = false;
  }

  async #syncWallets(): Promise<void> {
    this.#onPass(true);
    try {
      const failures: unknown[] = [];
      for (const { id, type } of Object.values(this.#context.controller.state.accountTree.wallets)) {
        if (type === AccountWalletType.Entropy) await this.#sync(id).catch((error) => failures.push(error));
      }
      if (failures.length > 0) throw failures[0];
      this.#hasSyncedOnce = true;
    } finally {
      this.#onPass(false);
    }
  }

  async #drain(): Promise<void> {
    const walletIds = [...this.#queue];
    this.#queue.clear();
    for (const walletId of walletIds) await this.#sync(walletId).catch(() => undefined);
  }

  #sync(walletId: AccountWalletId): Promise<void> {
    return this.#turns.run(async () => {
      const wallet = this.#context.controller.state.accountTree.wallets[walletId];
      if (wallet && this.#isEnabled()) await syncWallet(this.#context, wallet);
    });
  }

  #isEnabled(): boolean {
    const { messenger } = this.#context;
    if (!messenger.canCall('UserStorageController:getState')) return false;
    const { isBackupAndSyncEnabled, isAccountSyncingEnabled } = messenger.call('UserStorageController:getState');
    return isBackupAndSyncEnabled && isAccountSyncingEnabled;
  }
}
