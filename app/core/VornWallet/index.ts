import { areAddressesEqual, type Hex } from '@nembra/primitives';
import type { VornPublicConfig, VornWalletSession } from '@nembra/vorn-protocol';
import { EngineHolder } from '~/core/Engine/holder';
import type { EngineContext } from '~/core/Engine/types';
import { ReduxService } from '~/core/redux/ReduxService';
import { selectSelectedAccountGroupEvmInternalAccount } from '~/selectors/accountTreeController';
import { watchForErasure, withRestoredVornSession } from '~/util/vorn/session-storage';
import { VornWalletContextChangedError } from '~/util/vorn/transactions';

export type VornWalletContext = { config: VornPublicConfig; wallet: Hex };
export type VornWalletWatch = {
  /** Whether the wallet still exists. Also true while it is locked, but not after it was erased. */
  isThere(): boolean;
  isSelected(): boolean;
};

type Service = { updateConfig(config: VornPublicConfig): void };

/**
 * Gives each wallet one service per chain, which all screens share, so that two screens never do the same work twice.
 * A service ends with the Engine whose keys it uses, or when the wallet is erased.
 */
export function perVornWallet<Made extends Service>(
  make: (context: VornWalletContext, watch: VornWalletWatch) => Made,
): (config: VornPublicConfig, wallet: Hex) => Made {
  const servicesByEngine = new WeakMap<EngineContext, Map<string, { service: Made; watch: VornWalletWatch }>>();
  return (config, wallet) => {
    const engine = EngineHolder.context;
    const services = servicesByEngine.get(engine) ?? new Map();
    servicesByEngine.set(engine, services);
    const key = [wallet.toLowerCase(), config.chainId, config.networkProfile].join(':');
    const known = services.get(key);
    if (known?.watch.isThere()) {
      known.service.updateConfig(config);
      return known.service;
    }
    const wasErased = watchErasure();
    const watch: VornWalletWatch = {
      isThere: () => EngineHolder.isRunning && EngineHolder.context === engine && !wasErased(),
      isSelected: () => EngineHolder.isUnlocked && areAddressesEqual(getSelectedWallet(), wallet),
    };
    const service = make({ config, wallet }, watch);
    services.set(key, { service, watch });
    return service;
  };
}

const getSelectedWallet = () => selectSelectedAccountGroupEvmInternalAccount(ReduxService.store.getState())?.address;

/** Returns a function that tells whether the phone's wallet was erased since this call. */
function watchErasure(): () => boolean {
  const requireNotErased = watchForErasure();
  return () => {
    try {
      requireNotErased();
      return false;
    } catch {
      return true;
    }
  };
}

/** Holds the state of a wallet's service, and notifies the screens that show it. */
export abstract class VornWalletStore<State extends object> {
  #context: VornWalletContext;
  #state: State;
  readonly #watch: VornWalletWatch;
  readonly #listeners = new Set<() => void>();

  constructor(context: VornWalletContext, watch: VornWalletWatch, state: State) {
    this.#context = context;
    this.#watch = watch;
    this.#state = state;
  }

  get context(): VornWalletContext {
    return this.#context;
  }

  get state(): State {
    return this.#state;
  }

  updateConfig(config: VornPublicConfig): void {
    this.#context = { ...this.#context, config };
  }

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    this.onWatched();
    return () => {
      this.#listeners.delete(listener);
      this.onWatched();
    };
  };

  protected get isWatched(): boolean {
    return this.#listeners.size > 0;
  }

  /** Called whenever a screen subscribes or leaves. */
  protected onWatched(): void {}

  protected set(change: Partial<State>): void {
    this.#state = { ...this.#state, ...change };
    for (const listener of this.#listeners) listener();
  }

  protected isThere = () => this.#watch.isThere();
  protected isCurrent = () => this.#watch.isThere() && this.#watch.isSelected();

  protected assertCurrent = () => {
    if (!this.isCurrent()) throw new VornWalletContextChangedError();
  };

  protected async withSession<Answer>(call: (session: VornWalletSession) => Promise<Answer>): Promise<Answer> {
    this.assertCurrent();
    const { config, wallet } = this.#context;
    const answer = await withRestoredVornSession(wallet, config.chainId, call);
    this.assertCurrent();
    return answer;
  }
}
