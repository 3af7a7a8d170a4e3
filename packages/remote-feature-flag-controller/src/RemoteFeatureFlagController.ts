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
  /** Decides in which group of a split flag the user falls. */
  getKestlyticsId?: () => string;
  clientVersion?: string;
  /** The version of the previous run: flags that were fetched for another version are asked for anew. */
  prevClientVersion?: string;
  fetchInterval?: number;
  disabled?: boolean;
  /** Tells of later changes of `disabled`, until the returned function is called. */
  watchDisabled?: (listener: (isDisabled: boolean) => void) => () => void;
  /** For flags that the service does not send. */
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

/** Fetches the flags again and again, from `start` on, and publishes those that hold for this user. */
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

  /** Begins to fetch, at once unless the kept flags are young enough. */
  start(): void {
    this.#isStarted = true;
    this.#schedule(this.state.cacheTimestamp + this.#fetchInterval - Date.now());
  }

  /** While disabled, nothing is fetched and no flag holds. What the service has delivered is kept for later. */
  setDisabled(isDisabled: boolean): void {
    if (isDisabled === this.#isDisabled) return;
    this.#isDisabled = isDisabled;
    this.#resolve();
    if (this.#isStarted) this.start();
  }

  /** Fetches the flags now. Fails when they cannot be had. */
  updateRemoteFeatureFlags(): Promise<void> {
    if (this.#isDisabled) return Promise.resolve();
    this.#fetching ??= this.#fetch().finally(() => {
      this.#fetching = undefined;
    });
    return this.#fetching;
  }

  /** Sets a flag on this phone alone. */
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

  /** Works out which flags hold, in one change together with what has changed about them. */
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
    // A clock that was set back must not put the next fetch off for years.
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
