/*
 * Turns remote feature flags into a list of blocked regions and a HIP-3 market configuration, and
 * hands both to hooks of the context. `refreshEligibility` takes in new flags: it updates the
 * HIP-3 settings first, then the regions, and on either branch asks the context to check
 * eligibility again. The configuration in force lives in the context, while this service remembers
 * only the last fallback one. Unusable values are logged or ignored, and the setting concerned
 * keeps its local or present value.
 */
import { PERPS_CONSTANTS } from '../constants/perpsConfig';
import type { PerpsConfigSource, PerpsHip3Config, PerpsServiceContext } from '../types/context';
import type { PerpsPlatformDependencies } from '../types/platform';
import { ensureError } from '../utils/errors';
import { validateMarketPattern } from '../utils/marketPatterns';
import { parseCommaSeparatedString, stripQuotes } from '../utils/text';

type Dependencies = Pick<PerpsPlatformDependencies, 'logger' | 'debugLogger' | 'featureFlags'>;

/** The names of the remote flags. Lists may also be comma-separated strings. */
export const PERPS_FLAGS = {
  BlockedRegions: 'perpsGeoBlockedRegions',
  Hip3Enabled: 'perpsHip3Enabled',
  Hip3AllowlistMarkets: 'perpsHip3AllowlistMarkets',
  Hip3BlocklistMarkets: 'perpsHip3BlocklistMarkets',
} as const;

/** Reads the blocked regions and HIP-3 markets from remote flags. Invalid flags change nothing. */
export class FeatureFlagConfigurationService {
  readonly #infrastructure: Dependencies;
  /** The build's own HIP-3 settings, used again when the flags no longer contain any. */
  #local: PerpsHip3Config | undefined;

  constructor(infrastructure: Dependencies) {
    this.#infrastructure = infrastructure;
  }

  /** A remote list is not replaced by the build's list. */
  setBlockedRegions({
    list,
    source,
    context,
  }: {
    list: string[];
    source: PerpsConfigSource;
    context: PerpsServiceContext;
  }): void {
    // Returning here skips the eligibility check as well, since the list in force stays the same.
    if (source === 'fallback' && context.getBlockedRegionList?.().source === 'remote') return;
    // `EligibilityService` compares an upper-case location with the regions exactly as stored, so
    // "us" left as it is would never match "US".
    context.setBlockedRegionList?.(
      list.map((region) => region.toUpperCase()),
      source,
    );
    // Comes after the list is stored, so that the check can see the new regions.
    context.refreshEligibility?.().catch((error) => this.#report(error, 'setBlockedRegions', {}));
  }

  refreshEligibility({
    remoteFeatureFlagControllerState,
    context,
  }: {
    remoteFeatureFlagControllerState: { remoteFeatureFlags: Readonly<Record<string, unknown>> };
    context: PerpsServiceContext;
  }): void {
    const flags = remoteFeatureFlagControllerState.remoteFeatureFlags;
    this.#refreshHip3Config(flags, context);
    const regions = readRegions(flags[PERPS_FLAGS.BlockedRegions]);
    if (regions) this.setBlockedRegions({ list: regions, source: 'remote', context });
    // Without a region list in the flags, the eligibility check would never start.
    else context.refreshEligibility?.().catch((error) => this.#report(error, 'refreshEligibility', {}));
  }

  #refreshHip3Config(flags: Readonly<Record<string, unknown>>, context: PerpsServiceContext): void {
    const known = context.getHip3Config?.();
    if (!known) return;
    // Remembered now because the write below marks the configuration as remote, after which the
    // context no longer holds the build's lists. If no fallback was ever seen, the present
    // configuration stands in for it.
    if (known.source === 'fallback') this.#local = known;
    const local = this.#local ?? known;
    const readList = (flag: string, field: 'allowlistMarkets' | 'blocklistMarkets') => {
      // An absent flag goes straight to the local list, without the validation and its log
      // entries.
      const remote = flags[flag] === undefined ? undefined : this.validateMarketList(flags[flag], field, local[field]);
      return remote ?? local[field];
    };
    const flag = flags[PERPS_FLAGS.Hip3Enabled];
    // Anything but a boolean, an absent flag included, goes to the version gate. Only when that
    // gives null or undefined does the local setting apply.
    const enabled = typeof flag === 'boolean' ? flag : this.#infrastructure.featureFlags.validateVersionGated(flag);
    const next = {
      enabled: enabled ?? local.enabled,
      allowlistMarkets: readList(PERPS_FLAGS.Hip3AllowlistMarkets, 'allowlistMarkets'),
      blocklistMarkets: readList(PERPS_FLAGS.Hip3BlocklistMarkets, 'blocklistMarkets'),
    };
    const hasChanged =
      next.enabled !== known.enabled ||
      haveListsChanged(next.allowlistMarkets, known.allowlistMarkets) ||
      haveListsChanged(next.blocklistMarkets, known.blocklistMarkets);
    // Without this return, each refresh would raise the version even if the flags had stayed the
    // same.
    if (!hasChanged) return;
    // Marked as remote even if the values came from `#local`, so the next refresh does not take
    // this mixture for the build's own settings.
    context.setHip3Config?.({ ...next, source: 'remote' });
    context.incrementHip3ConfigVersion?.();
  }

  /** The patterns of a remote list, or undefined to keep the local one. */
  validateMarketList(remoteValue: unknown, field: string, fallbackValue: string[]): string[] | undefined {
    const log = (text: string, data: object) =>
      this.#infrastructure.debugLogger.log(`PerpsController: HIP-3 ${field} ${text}`, data);
    const isArray = Array.isArray(remoteValue);
    log('validation', { remoteValue, type: typeof remoteValue, isArray });
    if (typeof remoteValue === 'string') {
      const validatedMarkets = this.#keepValid(parseCommaSeparatedString(remoteValue), field);
      if (validatedMarkets.length > 0) log('validated from string', { validatedMarkets });
      else log('string was empty after parsing', { fallbackValue });
      return validatedMarkets.length > 0 ? validatedMarkets : undefined;
    }
    // One entry that is empty or not a string rejects the whole array, whereas a string with a
    // malformed pattern is merely dropped later by `#keepValid`.
    if (!isArray || !remoteValue.every((entry) => typeof entry === 'string' && entry.length > 0)) {
      const reason = isArray ? 'Array contains non-string or empty values' : 'Invalid type (expected string or array)';
      log('validation FAILED - falling back to local config', { reason, fallbackValue });
      return undefined;
    }
    const validatedMarkets = this.#keepValid(remoteValue, field);
    if (validatedMarkets.length > 0) log('validated from array', { validatedMarkets });
    else log('array was empty after filtering', { fallbackValue });
    // An empty result counts as no list, so a remote flag cannot clear a local one: `[]` passes
    // the check above, yields no patterns and leaves the local list in use.
    return validatedMarkets.length > 0 ? validatedMarkets : undefined;
  }

  /**
   * Trims and unquotes each piece, drops the empty ones and tests the rest one by one.
   * `validateMarketPattern` signals a bad pattern by throwing, so the catch logs that pattern and
   * the others survive.
   */
  #keepValid(pieces: readonly string[], fieldName: string): string[] {
    const patterns = pieces.map((piece) => stripQuotes(piece.trim())).filter(Boolean);
    return patterns.filter((pattern) => {
      try {
        validateMarketPattern(pattern);
        return true;
      } catch (error) {
        this.#report(error, 'filterValidPatterns', { fieldName, pattern });
        return false;
      }
    });
  }

  #report(error: unknown, method: string, data: Record<string, unknown>): void {
    const name = `FeatureFlagConfigurationService.${method}`;
    const tags = { feature: PERPS_CONSTANTS.FeatureName };
    this.#infrastructure.logger.error(ensureError(error, name), { tags, context: { name, data } });
  }
}

/** Accepts "US,CA-ON", a list, or a record containing either. An empty list blocks no region. */
function readRegions(flag: unknown): string[] | undefined {
  if (typeof flag === 'string') return parseCommaSeparatedString(flag);
  // A single entry that is not a string makes the list unusable, and the regions in force then
  // stay.
  if (Array.isArray(flag)) return flag.every((region) => typeof region === 'string') ? flag : undefined;
  const held = typeof flag === 'object' && flag !== null && 'blockedRegions' in flag ? flag.blockedRegions : undefined;
  // `{ blockedRegions: "US,CA-ON" }` is unwrapped here, and the second call parses the string into
  // two regions.
  return held === undefined ? undefined : readRegions(held);
}

function haveListsChanged(one: readonly string[], other: readonly string[]): boolean {
  // Sorts copies, because `sort` works in place and these lists belong to the configuration. Order
  // is thereby ignored: `["b", "a"]` equals `["a", "b"]`, while `["a", "a"]` and `["a"]` differ in
  // length.
  const sort = (list: readonly string[]) => [...list].sort((left, right) => left.localeCompare(right));
  const [left, right] = [sort(one), sort(other)];
  return left.length !== right.length || left.some((entry, index) => entry !== right[index]);
}
