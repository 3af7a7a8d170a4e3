import type { Hex } from '@nembra/primitives';
import type { ExchangeClient, InfoClient } from '@nktkas/hyperliquid';
import { WebSocketConnectionState } from '../constants/connection';
import type { PerpsNetwork } from '../types/records';
import type { HyperLiquidClientService } from './HyperLiquidClientService';
import type { HyperLiquidWalletService } from './HyperLiquidWalletService';
import type { Reports } from './reports';

/** The account and network of one operation. After a switch of either it signs nothing more. */
export type Trader = {
  user: Hex;
  network: PerpsNetwork;
  /** Uses HTTP and always this network. */
  info: InfoClient;
  exchange: ExchangeClient;
  /** Signs reversals of what the operation has begun, even after a switch of account. */
  rollback: ExchangeClient;
  /** The nonce of the last action sent. The exchange accepts each nonce once and stores it with the ledger entry. */
  getLastNonce(): number | undefined;
};

type Options = {
  clients: HyperLiquidClientService;
  wallet: HyperLiquidWalletService;
  reports: Reports;
  /** A read client that needs no wallet and no socket. */
  createStandaloneInfo(): InfoClient;
  /** Prepares an account for trading. Returns whether that is complete. */
  setUp(trader: Trader): Promise<boolean>;
};

/** Connects to the exchange on first use, and prepares each account at its first order. */
export class HyperLiquidSession {
  readonly #options: Options;
  readonly #readiness = new Map<string, Promise<boolean>>();
  #clientsInitPromise: Promise<void> | undefined;

  constructor(options: Options) {
    this.#options = options;
  }

  /** Called after a disconnect or a network switch. */
  reset(): void {
    this.#clientsInitPromise = undefined;
    this.#readiness.clear();
  }

  async ensureClientsInitialized(): Promise<void> {
    if (this.#options.clients.getSubscriptionClient()) return;
    if (!this.#clientsInitPromise) {
      const started = this.#initializeClients().finally(() => {
        if (this.#clientsInitPromise === started) this.#clientsInitPromise = undefined;
      });
      this.#clientsInitPromise = started;
    }
    await this.#clientsInitPromise;
  }

  async #initializeClients(): Promise<void> {
    const { clients, wallet, reports } = this.#options;
    await clients.initialize(wallet.createWalletAdapter());
    reports.log('[HyperLiquidProvider] Clients initialized lazily');
  }

  /** Uses HTTP until the socket is open, and opens no socket when HTTP is requested. */
  async getInfo({ useHttp = false }: { useHttp?: boolean } = {}): Promise<InfoClient> {
    const { clients, createStandaloneInfo } = this.#options;
    if (useHttp && !clients.getSubscriptionClient()) return createStandaloneInfo();
    await this.ensureClientsInitialized();
    return clients.getInfoClient({
      useHttp: useHttp || clients.getConnectionState() !== WebSocketConnectionState.Connected,
    });
  }

  /** Returns the selected account's clients once it is prepared for trading. */
  async ensureReady(): Promise<Trader> {
    const { reports, setUp } = this.#options;
    const trader = await this.openTrader();
    const key = `${trader.network}:${trader.user}`;
    for (let running = this.#readiness.get(key); running; running = this.#readiness.get(key)) {
      reports.log('[ensureReady] Reusing existing initialization promise');
      // A failure there, such as an account switch in its middle, need not affect this operation.
      const hasSucceeded = await running.then(
        () => true,
        () => false,
      );
      if (hasSucceeded) return trader;
    }
    reports.log('[ensureReady] Starting new initialization');
    const attempt = setUp(trader);
    this.#readiness.set(key, attempt);
    // A stored failure, such as one rejected signature, would block trading until the next start.
    const isReady = await attempt.catch((error) => {
      this.#forget(key, attempt);
      throw error;
    });
    if (!isReady) this.#forget(key, attempt);
    return trader;
  }

  #forget(key: string, attempt: Promise<boolean>): void {
    if (this.#readiness.get(key) === attempt) this.#readiness.delete(key);
  }

  /** Whether this account and network are still selected and the wallet is unlocked. */
  isCurrent({ user, network }: Trader): boolean {
    const { clients, wallet } = this.#options;
    return wallet.canSignFor(user) && network === (clients.isTestnetMode() ? 'testnet' : 'mainnet');
  }

  /** Returns the selected account's clients without preparing the account. */
  async openTrader(): Promise<Trader> {
    const { clients, wallet } = this.#options;
    // Read before the first await: the user may switch accounts while the socket connects.
    const adapter = wallet.createWalletAdapter();
    await this.ensureClientsInitialized();
    let lastNonce: number | undefined;
    const noteNonce = (nonce: number) => {
      lastNonce = nonce;
    };
    return {
      user: adapter.address,
      network: clients.isTestnetMode() ? 'testnet' : 'mainnet',
      info: clients.getInfoClient({ useHttp: true }),
      exchange: clients.getExchangeClient(adapter, noteNonce),
      rollback: clients.getExchangeClient(wallet.createRollbackAdapter(adapter.address), noteNonce),
      getLastNonce: () => lastNonce,
    };
  }
}
