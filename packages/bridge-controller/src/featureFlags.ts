/*
 * Turns the remote bridge flag into settings with every required field filled in. The flag is read
 * from the controller's state, checked against a schema, and then its chain keys are normalised
 * and its ranking completed. A value that fails the schema is replaced as a whole by the defaults,
 * not repaired field by field.
 */
import {
  type CaipChainId,
  CaipChainIdSchema,
  entriesOf,
  formatChainIdToCaip,
  LabelSchema,
  listNetworksOf,
  toEvmCaipChainId,
} from '@nembra/primitives';
import type { RemoteFeatureFlagControllerState } from '@nembra/remote-feature-flag-controller';
import * as v from 'valibot';

/**
 * In milliseconds, from one second to one day. A value outside this range fails the whole flag,
 * also when it belongs to a single chain.
 */
const IntervalSchema = v.pipe(v.number(), v.minValue(1_000), v.maxValue(86_400_000));
const PercentSchema = v.pipe(v.number(), v.minValue(0), v.maxValue(100));

const DEFAULT_MAX_REFRESH_COUNT = 5;

/**
 * Loose objects let unknown fields through, so a flag with additional settings still passes.
 */
const BridgeFeatureFlagsSchema = v.looseObject({
  /** The refresh interval of quotes, in milliseconds. */
  refreshRate: IntervalSchema,
  /** After this many refreshes the user has to request new quotes. */
  maxRefreshCount: v.optional(v.pipe(v.number(), v.integer(), v.minValue(1)), DEFAULT_MAX_REFRESH_COUNT),
  chains: v.optional(v.record(v.string(), v.looseObject({ refreshRate: v.optional(IntervalSchema) })), {}),
  chainRanking: v.optional(v.array(v.looseObject({ chainId: CaipChainIdSchema, name: LabelSchema }))),
  quoteRequestOverrides: v.optional(v.record(v.string(), v.looseObject({}))),
  maxPendingHistoryItemAgeMs: v.optional(v.pipe(v.number(), v.minValue(0))),
  /** In percent. */
  priceImpactThreshold: v.optional(
    v.looseObject({ warning: v.optional(PercentSchema), error: v.optional(PercentSchema) }),
  ),
});

export type ChainRankingEntry = { chainId: CaipChainId; name: string };
export type BridgeFeatureFlags = {
  refreshRate: number;
  maxRefreshCount: number;
  chains: Record<string, { refreshRate?: number }>;
  chainRanking: ChainRankingEntry[];
  quoteRequestOverrides?: Record<string, Record<string, unknown>>;
  maxPendingHistoryItemAgeMs?: number;
  priceImpactThreshold?: { warning?: number; error?: number };
};

/**
 * A network's market name wins over its plain name, which is used only where no market name is
 * set.
 */
export const DEFAULT_CHAIN_RANKING: readonly ChainRankingEntry[] = listNetworksOf('swaps').map(
  ({ chainId, name, marketName = name }) => ({ chainId: toEvmCaipChainId(chainId), name: marketName }),
);

/** Used if the flag is missing or unreadable. */
export const DEFAULT_FEATURE_FLAG_CONFIG: BridgeFeatureFlags = {
  refreshRate: 30_000,
  maxRefreshCount: DEFAULT_MAX_REFRESH_COUNT,
  chains: {},
  chainRanking: [...DEFAULT_CHAIN_RANKING],
};

export function getBridgeFeatureFlags(messenger: {
  call(action: 'RemoteFeatureFlagController:getState'): RemoteFeatureFlagControllerState;
}): BridgeFeatureFlags {
  const { remoteFeatureFlags } = messenger.call('RemoteFeatureFlagController:getState');
  // The fallback applies only if the V2 flag is null or undefined. An invalid V2 flag leads to the
  // defaults, not to the older flag.
  return processFeatureFlags(remoteFeatureFlags.bridgeConfigV2 ?? remoteFeatureFlags.bridgeConfig);
}

export const validateFeatureFlagsResponse = (value: unknown): boolean => v.is(BridgeFeatureFlagsSchema, value);

export function processFeatureFlags(value: unknown): BridgeFeatureFlags {
  const { success, output } = v.safeParse(BridgeFeatureFlagsSchema, value);
  // This is the shared object itself, so callers must not modify it.
  if (!success) return DEFAULT_FEATURE_FLAG_CONFIG;
  const flags = formatFeatureFlags(output);
  // An empty ranking is replaced just like a missing one. The copy protects the shared list from
  // changes by callers.
  return { ...flags, chainRanking: flags.chainRanking?.length ? flags.chainRanking : [...DEFAULT_CHAIN_RANKING] };
}

/** Converts the keys of `chains` to CAIP-2 ids. Entries without a valid chain are left out. */
export function formatFeatureFlags<Flags extends { chains: Record<string, unknown> }>(flags: Flags): Flags {
  const chains = entriesOf(flags.chains).flatMap(([chainId, settings]) => {
    try {
      // Keys in different formats can end up as the same id; the later entry then wins.
      return [[formatChainIdToCaip(chainId), settings]];
    } catch {
      return [];
    }
  });
  return { ...flags, chains: Object.fromEntries(chains) };
}
