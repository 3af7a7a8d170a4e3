/*
 * Turns remote feature flags into a blocked-region list and HIP-3 settings, then compares the
 * user's location with that list and stores the answer in the host's `isEligible`. Flags reach the
 * configuration service together with a context of callbacks, through which the service writes
 * back into the fields here. Replacing the list raises a counter, so that a location check begun
 * under an older list drops its answer and runs again.
 */
import { EligibilityService } from '../services/EligibilityService';
import { FeatureFlagConfigurationService } from '../services/FeatureFlagConfigurationService';
import type { PerpsConfigSource, PerpsHip3Config, PerpsServiceContext } from '../types/context';
import { type PerpsHost, reportError } from './host';

type FlagsState = { remoteFeatureFlags: Readonly<Record<string, unknown>> };
type CreateContext = (method: string, extras: Partial<PerpsServiceContext>) => PerpsServiceContext;

/** Decides from remote flags whether the user's region may trade, and which markets of HIP-3 DEXs are offered. */
export class RegionGate {
  blockedRegionList: { list: string[]; source: PerpsConfigSource };
  /** The user's region was checked against the newest list and refused. */
  isRefused = false;
  readonly #host: PerpsHost;
  readonly #createContext: CreateContext;
  readonly #configuration: FeatureFlagConfigurationService;
  readonly #eligibility = new EligibilityService();
  #hip3: PerpsHip3Config;
  /**
   * Counts replacements of the region list; a check compares it before and after its awaits.
   */
  #generation = 0;
  #isDeferred = true;
  #hasReadFlags = false;

  constructor(host: PerpsHost, createContext: CreateContext) {
    const { clientConfig, infrastructure } = host;
    this.#host = host;
    this.#createContext = createContext;
    this.#configuration = new FeatureFlagConfigurationService(infrastructure);
    this.blockedRegionList = { list: clientConfig.fallbackBlockedRegions, source: 'fallback' };
    this.#hip3 = {
      enabled: clientConfig.fallbackHip3Enabled,
      allowlistMarkets: [...clientConfig.fallbackHip3AllowlistMarkets],
      blocklistMarkets: [...clientConfig.fallbackHip3BlocklistMarkets],
      source: 'fallback',
    };
  }

  /** The HIP-3 settings of the flags, also before monitoring starts. */
  getHip3Config(): PerpsHip3Config {
    if (!this.#hasReadFlags) this.#readFlags('getHip3Config');
    return this.#hip3;
  }

  /** Locates the user now and after each change of the region list. Before this call, the user is never located. */
  startEligibilityMonitoring(): void {
    // Cleared before the flags are read, since a `refreshEligibility` called during the read would
    // otherwise return at once.
    this.#isDeferred = false;
    this.#readFlags('startEligibilityMonitoring');
  }

  #readFlags(method: string): void {
    // Set before the call, so a failed read is not repeated by every `getHip3Config`; the settings
    // held so far stay in use.
    this.#hasReadFlags = true;
    try {
      const flags = this.#host.messenger.call('RemoteFeatureFlagController:getState');
      this.refreshEligibilityOnFeatureFlagChange(flags);
    } catch (error) {
      reportError(this.#host, error, method, { operation: 'readRemoteFeatureFlags' });
    }
  }

  setBlockedRegionList(list: string[], source: PerpsConfigSource): void {
    const context = this.#createContext('setBlockedRegionList', this.#regionAccess());
    this.#configuration.setBlockedRegions({ list, source, context });
  }

  refreshEligibilityOnFeatureFlagChange(remoteFeatureFlagControllerState: FlagsState): void {
    const { update } = this.#host;
    const context = this.#createContext('refreshEligibilityOnFeatureFlagChange', {
      ...this.#regionAccess(),
      getHip3Config: () => this.#hip3,
      // Lists left out keep their present value, while an empty list replaces it, since an empty
      // array is truthy. Copies keep later changes to the caller's arrays out.
      setHip3Config: ({ allowlistMarkets, blocklistMarkets, ...changes }) => {
        this.#hip3 = {
          ...this.#hip3,
          ...changes,
          ...(allowlistMarkets && { allowlistMarkets: [...allowlistMarkets] }),
          ...(blocklistMarkets && { blocklistMarkets: [...blocklistMarkets] }),
        };
      },
      incrementHip3ConfigVersion: () => {
        update((state) => {
          state.hip3ConfigVersion++;
        });
        return this.#host.state.hip3ConfigVersion;
      },
    });
    this.#configuration.refreshEligibility({ remoteFeatureFlagControllerState, context });
  }

  #regionAccess(): Partial<PerpsServiceContext> {
    return {
      getBlockedRegionList: () => this.blockedRegionList,
      setBlockedRegionList: (list, source) => {
        this.blockedRegionList = { list, source };
        // The refusal came from the old list; `isEligible` keeps its value until the next check.
        this.isRefused = false;
        this.#generation++;
      },
      refreshEligibility: () => this.refreshEligibility(),
    };
  }

  /** Resolves when `isEligible` reflects the newest list. */
  async refreshEligibility(): Promise<void> {
    if (this.#isDeferred) return;
    const generation = this.#generation;
    const decide = (isEligible: boolean) => {
      // With the list replaced from generation 3 to 4 during the lookup, this check still holds 3
      // and writes nothing.
      if (generation !== this.#generation) return;
      this.isRefused = !isEligible;
      this.#host.update((state) => {
        state.isEligible = isEligible;
      });
    };
    try {
      const location = await this.#host.messenger.call('GeolocationController:getGeolocation');
      decide(await this.#eligibility.checkEligibility({ location, blockedRegions: this.blockedRegionList.list }));
    } catch (error) {
      reportError(this.#host, error, 'refreshEligibility');
      // A user who cannot be located must still reach open positions.
      decide(true);
    }
    // Awaiting the new run keeps the caller's promise open until an answer counts for the present
    // list. The run takes the new generation, so it ends once no replacement happens meanwhile.
    if (generation !== this.#generation) await this.refreshEligibility();
  }
}
