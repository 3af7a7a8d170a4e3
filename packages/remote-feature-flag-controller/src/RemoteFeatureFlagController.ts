import { BaseController, createProjectLogger, type StateMetadata } from '@nembra/controller-host';
import type { Json } from '@nembra/primitives';
import type { ClientConfigApiService } from './ClientConfigApiService';
import { resolveThresholdFlags } from './resolveThresholdFlags';
import type { FeatureFlags, RemoteFeatureFlagControllerMessenger, RemoteFeatureFlagControllerState } from './types';

const log = createProjectLogger('remote-feature-flag-controller');

const DEFAULT_FETCH_INTERVAL_MS = 24 * 60 * 60 * 1000;
const RETRY_INTERVAL_MS = 5 * 60 * 1000;

const kept = { persist: true, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };
const metadata: StateMetadata<RemoteFeatureFlagControllerState> = {
  remoteFeatureFlags: kept,
  rawRemoteFeatureFlags: { ...kept, includeInStateLogs: false },
  localOverrides: kept,
  featureFlagThresholdGroups: kept,
  cacheTimestamp: { ...kept, usedInUi: false },
};

export type RemoteFeatureFlagControllerOptions = {
  messenger: RemoteFeatureFlagControllerMessenger;
  state?: Partial<RemoteFeatureFlagControllerState>;
  clientConfigApiService: Pick<ClientConfigApiService, 'fetchRemoteFeatureFlags'>;
  /** Returns the id that determines the user's group of a split flag. */
  getKestlyticsId?: () => string;
  clientVersion?: string;
  /** The version of the previous run. After an update, the flags are fetched again. */
  prevClientVersion?: string;
  fetchInterval?: number;
  disabled?: boolean;
  /** Reports later changes of `disabled`, until the returned function is called. */
  watchDisabled?: (listener: (isDisabled: boolean) => void) => () => void;
  /** Used for flags that the service does not send. */
  defaultFeatureFlags?: FeatureFlags;
};

export function getDefaultRemoteFeatureFlagControllerState(): RemoteFeatureFlagControllerState {
  return {
    remoteFeatureFlags: {},
    rawRemoteFeatureFlags: {},
    localOverrides: {},
    featureFlagThresholdGroups: {},
    cacheTimestamp: 0,
  };
}

/** Fetches the flags regularly after `start`, and publishes those that apply to the user. */
export class RemoteFeatureFlagController extends BaseController<
  'RemoteFeatureFlagController',
  RemoteFeatureFlagControllerState,
  RemoteFeatureFlagControllerMessenger
> {
  readonly #service: RemoteFeatureFlagControllerOptions['clientConfigApiService'];
  readonly #getKestlyticsId: () => string;
  readonly #fetchInterval: number;
  readonly #defaultFeatureFlags: FeatureFlags;
  readonly #stopWatching: (() => void) | undefined;
  #isStarted = false;
  #isDisabled: boolean;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #fetching: Promise<void> | undefined;

  constructor({
    messenger,
    state,
    clientConfigApiService,
    getKestlyticsId = () => '',
    clientVersion = '0.0.0',
    prevClientVersion,
    fetchInterval = DEFAULT_FETCH_INTERVAL_MS,
    disabled = false,
    watchDisabled,
    defaultFeatureFlags = {},
  }: RemoteFeatureFlagControllerOptions) {
    const isOfOtherVersion = prevClientVersion !== undefined && prevClientVersion !== clientVersion;
    super({
      name: 'RemoteFeatureFlagController',
      metadata,
      messenger,
      state: {
        ...getDefaultRemoteFeatureFlagControllerState(),
        ...state,
        ...(isOfOtherVersion && { cacheTimestamp: 0 }),
        ...(disabled && { remoteFeatureFlags: {} }),
      },
    });
    this.#service = clientConfigApiService;
    this.#getKestlyticsId = getKestlyticsId;
    this.#fetchInterval = fetchInterval;
    this.#defaultFeatureFlags = defaultFeatureFlags;
    this.#isDisabled = disabled;
    this.#stopWatching = watchDisabled?.((isDisabled) => this.setDisabled(isDisabled));
  }

  /** Starts fetching; the first fetch is delayed while the stored flags are recent enough. */
  start(): void {
    this.#isStarted = true;
    this.#schedule(this.state.cacheTimestamp + this.#fetchInterval - Date.now());
  }

  /** While disabled, it fetches nothing and no flag applies. The fetched flags are kept for later. */
  setDisabled(isDisabled: boolean): void {
    if (isDisabled === this.#isDisabled) return;
    this.#isDisabled = isDisabled;
    this.#resolve();
    if (this.#isStarted) this.start();
  }

  /** Fetches the flags now. Throws when that fails. */
  updateRemoteFeatureFlags(): Promise<void> {
    if (this.#isDisabled) return Promise.resolve();
    this.#fetching ??= this.#fetch().finally(() => {
      this.#fetching = undefined;
    });
    return this.#fetching;
  }

  /** Sets a flag on this phone only. */
  setFlagOverride(name: string, value: Json): void {
    this.#resolve({ localOverrides: { ...this.state.localOverrides, [name]: value } });
  }

  removeFlagOverride(name: string): void {
    const { [name]: _, ...localOverrides } = this.state.localOverrides ?? {};
    this.#resolve({ localOverrides });
  }

  clearAllFlagOverrides(): void {
    this.#resolve({ localOverrides: {} });
  }

  override destroy(): void {
    super.destroy();
    this.#stopWatching?.();
    this.#isStarted = false;
    clearTimeout(this.#timer);
  }

  async #fetch(): Promise<void> {
    const rawRemoteFeatureFlags = await this.#service.fetchRemoteFeatureFlags();
    this.#resolve({ rawRemoteFeatureFlags, cacheTimestamp: Date.now() });
  }

  /** Applies the changes, and computes the user's flags from them in the same update. */
  #resolve(changes: Partial<RemoteFeatureFlagControllerState> = {}): void {
    const state = { ...this.state, ...changes };
    const { flags, groups } = resolveThresholdFlags(state.rawRemoteFeatureFlags ?? {}, this.#getKestlyticsId());
    const remoteFeatureFlags = { ...this.#defaultFeatureFlags, ...flags, ...state.localOverrides };
    this.update(() => ({
      ...state,
      remoteFeatureFlags: this.#isDisabled ? {} : remoteFeatureFlags,
      featureFlagThresholdGroups: groups,
    }));
  }

  #schedule(delayMs: number): void {
    clearTimeout(this.#timer);
    if (!this.#isStarted || this.#isDisabled) return;
    // If the clock was set back, the next fetch must not be delayed for years.
    this.#timer = setTimeout(() => this.#fetchOnSchedule(), Math.min(Math.max(delayMs, 0), this.#fetchInterval));
  }

  async #fetchOnSchedule(): Promise<void> {
    try {
      await this.updateRemoteFeatureFlags();
      this.#schedule(this.#fetchInterval);
    } catch (error) {
      log('The flags could not be fetched', error);
      this.#schedule(Math.min(RETRY_INTERVAL_MS, this.#fetchInterval));
    }
  }
}
