/*
 * Decides which venue's screens are shown, from the remote `predictConfig` flag and the navigation
 * target. The flag is validated first, then the switches determine the active venue, and a target
 * that exists only for polymarket overrides that choice.
 */
import { createSelector } from 'reselect';
import * as v from 'valibot';
import { RouteNames } from '~/navigation/routes';
import { selectRemoteFeatureFlags } from '~/util/remoteFeatureFlag';
import type { PredictMarketListParams } from './usePredictNavigation';

const SwitchSchema = v.object({ enabled: v.boolean() });
const PredictConfigSchema = v.object({
  enabled: v.boolean(),
  venues: v.object({ polymarket: SwitchSchema, kalshi: SwitchSchema }),
  venueSelection: SwitchSchema,
});
export type PredictConfig = v.InferOutput<typeof PredictConfigSchema>;

/**
 * Failed parses all return this one object, so readers of `selectPredictConfig` see no change
 * between two invalid flags.
 */
export const DEFAULT_PREDICT_CONFIG: PredictConfig = Object.freeze({
  enabled: false,
  venues: { polymarket: { enabled: true }, kalshi: { enabled: false } },
  venueSelection: { enabled: false },
});

/** An invalid field discards the whole configuration: a partial one could lead users to a venue that is closed. */
export function parsePredictConfig(value: unknown): PredictConfig {
  const config = v.safeParse(PredictConfigSchema, value);
  return config.success ? config.output : DEFAULT_PREDICT_CONFIG;
}

export const selectPredictConfig = createSelector([selectRemoteFeatureFlags], ({ predictConfig }) =>
  parsePredictConfig(predictConfig),
);

/** The venue whose screens are shown. */
export type PredictLane = 'polymarket' | 'kalshi';
export type PredictRootParams = { screen?: string; params?: PredictMarketListParams };

/**
 * Kalshi needs all three conditions. With both venues enabled, or neither, the result is
 * polymarket; `venueSelection` has no influence.
 */
export const resolveActiveVenue = ({ enabled, venues: { polymarket, kalshi } }: PredictConfig): PredictLane =>
  enabled && kalshi.enabled && !polymarket.enabled ? 'kalshi' : 'polymarket';

/**
 * `entryPoint` is not counted, so a target that carries nothing else can still reach kalshi or the
 * new home.
 */
export const hasLegacyMarketListParams = ({ feedId, tab, tabId, query }: PredictMarketListParams = {}): boolean =>
  Boolean(feedId || tab || tabId || query);

export const resolvePredictMarketListLane = (config: PredictConfig, params?: PredictMarketListParams): PredictLane =>
  hasLegacyMarketListParams(params) ? 'polymarket' : resolveActiveVenue(config);

export function resolvePredictRootLane(config: PredictConfig, { screen, params }: PredictRootParams = {}): PredictLane {
  // Without a target screen, `params` are not examined and the switches alone decide.
  if (!screen) return resolveActiveVenue(config);
  // All other screens belong to the first venue.
  return screen === RouteNames.PREDICT.MARKET_LIST ? resolvePredictMarketListLane(config, params) : 'polymarket';
}
