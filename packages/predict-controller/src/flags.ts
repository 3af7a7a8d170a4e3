/*
 * Turns the raw record of remote flags into one typed object with usable defaults. Each flag is
 * unwrapped first and then checked on its own, so a malformed one does not affect the others.
 * Nothing is cached: the result reflects the record passed in.
 */
import { usableEntries } from '@nembra/primitives';
import * as v from 'valibot';
import {
  type PredictFeeCollection,
  PredictFeeCollectionSchema,
  PredictHiddenMarketsSchema,
  PredictMarketHighlightsSchema,
  parse,
  unwrapRemoteFeatureFlag,
} from './schemas';

export type PredictFeatureFlags = {
  /** Leagues whose events are shown as games. */
  liveSportsLeagues: string[];
  /** Of these leagues, the ones whose games have further markets. */
  extendedSportsMarketsLeagues: string[];
  /** In lower case; an empty list shows all. */
  enabledSportsMarketTypes: string[];
  /**
   * Undefined when the flag is missing or fails its schema; a partly valid fee is not used.
   */
  feeCollection: PredictFeeCollection | undefined;
  fakOrdersEnabled: boolean;
  marketHighlightsFlag: v.InferOutput<typeof PredictMarketHighlightsSchema>;
  hiddenMarketsFlag: v.InferOutput<typeof PredictHiddenMarketsSchema>;
};

/**
 * The literal makes `enabled: false` fail the schema, so a disabled flag ends in the same empty
 * fallback as a missing one, even if it lists leagues.
 */
const LeaguesSchema = v.object({ enabled: v.literal(true), leagues: usableEntries(v.string()) });
const TypesSchema = v.object({ enabled: v.literal(true), types: usableEntries(v.string()) });

/** Reads the remote flags of predictions. A missing or malformed flag counts as off. */
export function resolvePredictFeatureFlags(remoteFlags: Readonly<Record<string, unknown>>): PredictFeatureFlags {
  // The fallback has the type of the schema's output, so callers can read a field such as
  // `leagues` without checking for undefined.
  const read = <Value>(name: string, schema: v.GenericSchema<unknown, Value>, fallback: Value): Value =>
    parse(schema, unwrapRemoteFeatureFlag(remoteFlags[name]), fallback);
  // Checked with safeParse because a failure has to become undefined here, not a default object.
  const fees = v.safeParse(PredictFeeCollectionSchema, unwrapRemoteFeatureFlag(remoteFlags.predictFeeCollection));
  return {
    liveSportsLeagues: read('predictLiveSports', LeaguesSchema, { enabled: true, leagues: [] }).leagues,
    extendedSportsMarketsLeagues: read('predictExtendedSportsMarkets', LeaguesSchema, { enabled: true, leagues: [] })
      .leagues,
    enabledSportsMarketTypes: read('predictSportsMarketTypes', TypesSchema, { enabled: true, types: [] }).types.map(
      (type) => type.toLowerCase(),
    ),
    feeCollection: fees.success ? fees.output : undefined,
    fakOrdersEnabled: unwrapRemoteFeatureFlag(remoteFlags.predictFakOrders)?.enabled === true,
    marketHighlightsFlag: read('predictMarketHighlights', PredictMarketHighlightsSchema, { highlights: [] }),
    hiddenMarketsFlag: read('predictHiddenMarkets', PredictHiddenMarketsSchema, { hidden: [] }),
  };
}
