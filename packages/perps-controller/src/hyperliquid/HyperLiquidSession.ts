import type { Hex } from '@nembra/primitives';
import type { ExchangeClient, InfoClient } from '@nktkas/hyperliquid';
import { WebSocketConnectionState } from '../constants/connection';
import type { PerpsNetwork } from '../types/records';
import type { HyperLiquidClientService } from './HyperLiquidClientService';
import type { HyperLiquidWalletService } from './HyperLiquidWalletService';
import type { Reports } from './reports';

/** An account on one network, for the length of one operation. Once another is chosen, it signs nothing more. */
export type Trader = {
  user: Hex;
  network: PerpsNetwork;
  /** By HTTP, of this network for good. */
  info: InfoClient;
  exchange: ExchangeClient;
  /** Takes back what the operation has begun, also after another account was chosen. */
  rollback: ExchangeClient;
  /** Of the last action that was sent. The exchange takes each once, and the ledger keeps it with the entry. */
  getLastNonce(): number | undefined;
};

type Options = {
  clients: HyperLiquidClientService;
  wallet: HyperLiquidWalletService;
  reports: Reports;
  /** Without a wallet or a socket. */
  createStandaloneInfo(): InfoClient;
  /** Makes an account ready to trade. Gives whether it is so for good. */
  setUp(trader: Trader): Promise<boolean>;
};

/** Starts the line to the exchange with its first use, and makes each account ready with its first order. */
export class HyperLiquidSession {
  readonly #options: Options;
  readonly #readiness = new Map<string, Promise<boolean>>();
  #clientsInitPromise: Promise<void> | undefined;

  constructor(options: Options) {
    this.#options = options;
  }

  /** After a disconnect, or for another network. */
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

  /** By HTTP while the socket is on its way, and without starting one for who asks for no more. */
  async getInfo({ useHttp = false }: { useHttp?: boolean } = {}): Promise<InfoClient> {
    const { clients, createStandaloneInfo } = this.#options;
    if (useHttp && !clients.getSubscriptionClient()) return createStandaloneInfo();
    await this.ensureClientsInitialized();
    return clients.getInfoClient({
      useHttp: useHttp || clients.getConnectionState() !== WebSocketConnectionState.Connected,
    });
  }

  /** What an operation of the selected account works with, once the account is ready. */
  async ensureReady(): Promise<Trader> {
    const { reports, setUp } = this.#options;
    const trader = await this.openTrader();
    const key = `${trader.network}:${trader.user}`;
    for (let running = this.#readiness.get(key); running; running = this.#readiness.get(key)) {
      reports.log('[ensureReady] Reusing existing initialization promise');
      // What has kept another operation back, such as a switch of the account in its middle, need not keep this one.
      const hasSucceeded = await running.then(
        () => true,
        () => false,
      );
      if (hasSucceeded) return trader;
    }
    reports.log('[ensureReady] Starting new initialization');
    const attempt = setUp(trader);
    this.#readiness.set(key, attempt);
    // Kept after a failure, one refused signature would block trading until the next start.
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

  /** Whether the account could still sign for this network. */
  isCurrent({ user, network }: Trader): boolean {
    const { clients, wallet } = this.#options;
    return wallet.canSignFor(user) && network === (clients.isTestnetMode() ? 'testnet' : 'mainnet');
  }

  /** The same without its set-up. */
  async openTrader(): Promise<Trader> {
    const { clients, wallet } = this.#options;
    // Before the first wait: who is selected when the line stands may be another.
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
