import { CONNECTIVITY_STATUSES } from '@nembra/connectivity-controller';
import { BaseController } from '@nembra/controller-host';
import { type Hex, isEqualJson } from '@nembra/primitives';
import { findFailedNetworks } from './findFailedNetworks';
import type {
  FailedNetwork,
  NetworkConnectionBannerControllerMessenger,
  NetworkConnectionBannerControllerMethods,
  NetworkConnectionBannerControllerState,
  NetworkConnectionBannerStatus,
} from './types';

/** Long enough for the first check of a newly selected network, whose status is unknown until then. */
export const DEFAULT_DEGRADED_BANNER_TIMEOUT = 5_000;
export const DEFAULT_UNAVAILABLE_BANNER_TIMEOUT = 30_000;
const LOOK_AGAIN_MS = 10_000;

export const getDefaultNetworkConnectionBannerControllerState = (): NetworkConnectionBannerControllerState => ({
  networkConnectionBannerStatus: 'available',
  networkConnectionBannerNetwork: null,
});

const flags = { persist: false, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };
const metadata = {
  networkConnectionBannerStatus: flags,
  // The URL of a custom endpoint may contain a key.
  networkConnectionBannerNetwork: { ...flags, includeInStateLogs: false, includeInDebugSnapshot: false },
};

export type NetworkConnectionBannerControllerOptions = {
  messenger: NetworkConnectionBannerControllerMessenger;
  /** Whether a URL belongs to the node provider, with this wallet's project id. */
  isNodaraUrl(url: string): boolean;
};

/** Decides whether the user is told that a network does not answer, and which one is shown. */
export class NetworkConnectionBannerController
  extends BaseController<
    'NetworkConnectionBannerController',
    NetworkConnectionBannerControllerState,
    NetworkConnectionBannerControllerMessenger
  >
  implements NetworkConnectionBannerControllerMethods
{
  readonly #isNodaraUrl: (url: string) => boolean;
  readonly #conditions = { isUnlocked: false, isUiOpen: false };
  #isStarted = false;
  #tracked: FailedNetwork | undefined;
  #lookTimer: ReturnType<typeof setInterval> | undefined;
  #timers: ReturnType<typeof setTimeout>[] = [];

  constructor({ messenger, isNodaraUrl }: NetworkConnectionBannerControllerOptions) {
    super({
      name: 'NetworkConnectionBannerController',
      metadata,
      messenger,
      state: getDefaultNetworkConnectionBannerControllerState(),
    });
    this.#isNodaraUrl = isNodaraUrl;
    messenger.registerMethodActionHandlers(this, ['switchToDefaultNodaraRpcEndpoint']);
    messenger.subscribe('KeyringController:unlock', () => this.#updateLifecycle({ isUnlocked: true }));
    messenger.subscribe('KeyringController:lock', () => this.#updateLifecycle({ isUnlocked: false }));
    messenger.subscribe('ClientController:stateChange', ({ isUiOpen }) => this.#updateLifecycle({ isUiOpen }));
    messenger.subscribe('NetworkController:stateChange', () => this.#evaluate());
    messenger.subscribe('NetworkEnablementController:stateChange', () => this.#evaluate());
    messenger.subscribe('ConnectivityController:stateChange', () => this.#evaluate());
  }

  async switchToDefaultNodaraRpcEndpoint(chainId: Hex): Promise<void> {
    const configuration = this.messenger.call('NetworkController:getNetworkConfigurationByChainId', chainId);
    const endpoint = configuration?.rpcEndpoints.find(({ url }) => this.#isNodaraUrl(url));
    if (!configuration || !endpoint) throw new Error(`Chain '${chainId}' has no endpoint of the node provider`);

    await this.messenger.call('NetworkController:updateNetwork', chainId, {
      ...configuration,
      defaultRpcEndpointIndex: configuration.rpcEndpoints.indexOf(endpoint),
    });
    const { selectedNetworkClientId } = this.messenger.call('NetworkController:getState');
    if (configuration.rpcEndpoints.some(({ networkClientId }) => networkClientId === selectedNetworkClientId)) {
      await this.messenger.call('NetworkController:setActiveNetwork', endpoint.networkClientId);
    }
  }

  override destroy(): void {
    this.#clearTimers();
    super.destroy();
  }

  #updateLifecycle(change: { isUnlocked: boolean } | { isUiOpen: boolean }): void {
    const { isUnlocked, isUiOpen } = Object.assign(this.#conditions, change);
    if (this.#isStarted === (isUnlocked && isUiOpen)) return;
    this.#isStarted = !this.#isStarted;
    if (this.#isStarted) this.#evaluate();
    else this.#resetBanner();
  }

  #evaluate(): void {
    if (!this.#isStarted) return;
    const failed = this.#findFailedNetwork();
    if (failed && failed.networkClientId === this.#tracked?.networkClientId) {
      this.#tracked = failed;
      const status = this.state.networkConnectionBannerStatus;
      if (status !== 'available') this.#show(status);
      return;
    }
    this.#resetBanner();
    if (!failed) return;
    this.#tracked = failed;
    this.#timers = [
      setTimeout(() => this.#show('degraded'), DEFAULT_DEGRADED_BANNER_TIMEOUT),
      setTimeout(() => this.#show('unavailable'), DEFAULT_UNAVAILABLE_BANNER_TIMEOUT),
    ];
    // The status may be from an earlier run, and perhaps nothing else sends requests to this node.
    this.#lookTimer = setInterval(() => this.#lookAgain(failed), LOOK_AGAIN_MS);
    this.#lookAgain(failed);
  }

  #lookAgain({ networkClientId }: FailedNetwork): void {
    const isSelected = networkClientId === this.messenger.call('NetworkController:getState').selectedNetworkClientId;
    // Only a check of the selected network without an id shows that it is no longer blocked.
    void this.messenger.call('NetworkController:lookupNetwork', isSelected ? undefined : networkClientId);
  }

  #findFailedNetwork(): FailedNetwork | undefined {
    // While the phone is offline, no network is at fault.
    const { connectivityStatus } = this.messenger.call('ConnectivityController:getState');
    if (connectivityStatus === CONNECTIVITY_STATUSES.Offline) return undefined;
    const failed = findFailedNetworks(
      this.messenger.call('NetworkController:getState'),
      this.messenger.call('NetworkEnablementController:getState'),
      this.#isNodaraUrl,
    );
    // The banner stays with its network. For a new banner, a network that the user can fix comes first.
    return (
      failed.find(({ networkClientId }) => networkClientId === this.#tracked?.networkClientId) ??
      failed.find(({ isNodaraEndpoint }) => !isNodaraEndpoint) ??
      failed[0]
    );
  }

  #resetBanner(): void {
    this.#clearTimers();
    this.#tracked = undefined;
    this.#show('available');
  }

  #clearTimers(): void {
    clearInterval(this.#lookTimer);
    for (const timer of this.#timers.splice(0)) clearTimeout(timer);
  }

  #show(status: NetworkConnectionBannerStatus): void {
    const next = { networkConnectionBannerStatus: status, networkConnectionBannerNetwork: this.#tracked ?? null };
    if (isEqualJson(next, this.state)) return;
    this.update((state) => {
      Object.assign(state, next);
    });
  }
}
