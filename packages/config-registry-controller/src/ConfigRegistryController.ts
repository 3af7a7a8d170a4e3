import { BaseController, createProjectLogger } from '@nembra/controller-host';
import type { ConfigRegistryControllerMessenger, ConfigRegistryControllerState } from './types';

const log = createProjectLogger('config-registry-controller');

const property = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };
const metadata = { configs: property, lastFetched: property };

export const getDefaultConfigRegistryControllerState = (): ConfigRegistryControllerState => ({
  configs: { networks: {} },
  lastFetched: null,
});

export const DEFAULT_POLLING_INTERVAL = 24 * 3_600_000;
const RETRY_MS = 10 * 60_000;

/** The registry is switched off if this flag is false. */
const FLAG = 'configRegistryApiEnabled';

/** Keeps the back end's catalogue of networks, and updates it once a day while the wallet is open. */
export class ConfigRegistryController extends BaseController<
  'ConfigRegistryController',
  ConfigRegistryControllerState,
  ConfigRegistryControllerMessenger
> {
  #timer: ReturnType<typeof setTimeout> | undefined;
  #isOpen = false;

  constructor({
    messenger,
    state,
  }: {
    messenger: ConfigRegistryControllerMessenger;
    state?: Partial<ConfigRegistryControllerState>;
  }) {
    const initial = { ...getDefaultConfigRegistryControllerState(), ...state };
    super({ name: 'ConfigRegistryController', metadata, messenger, state: initial });
    messenger.subscribe('KeyringController:unlock', () => this.#start());
    messenger.subscribe('KeyringController:lock', () => this.#stop());
    messenger.subscribe(
      'RemoteFeatureFlagController:stateChange',
      (_isOn: boolean) => {
        if (this.#isOpen) this.#start();
      },
      ({ remoteFeatureFlags }) => remoteFeatureFlags[FLAG] !== false,
    );
  }

  override destroy(): void {
    this.#stop();
    super.destroy();
  }

  #start(): void {
    this.#stop();
    this.#isOpen = true;
    const { remoteFeatureFlags } = this.messenger.call('RemoteFeatureFlagController:getState');
    if (remoteFeatureFlags[FLAG] === false) return;
    const age = Math.abs(Date.now() - (this.state.lastFetched ?? 0));
    this.#pollIn(Math.max(0, DEFAULT_POLLING_INTERVAL - age));
  }

  #stop(): void {
    this.#isOpen = false;
    clearTimeout(this.#timer);
  }

  #pollIn(delayMs: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(async () => {
      const hasFetched = await this.#fetch();
      if (this.#isOpen) this.#pollIn(hasFetched ? DEFAULT_POLLING_INTERVAL : RETRY_MS);
    }, delayMs);
  }

  async #fetch(): Promise<boolean> {
    try {
      const networks = await this.messenger.call('ConfigRegistryApiService:fetchConfig');
      this.update((state) => {
        state.configs.networks = Object.fromEntries(networks.map((entry) => [entry.chainId, entry]));
        state.lastFetched = Date.now();
      });
      return true;
    } catch (error) {
      log('Failed to fetch the catalogue of networks', error);
      return false;
    }
  }
}
