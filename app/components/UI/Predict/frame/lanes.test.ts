/*
 * Checks which venue a configuration and a navigation target lead to, and that an invalid
 * configuration is replaced as a whole.
 */
import { expect, it } from 'vitest';
import { DEFAULT_PREDICT_CONFIG, parsePredictConfig, resolvePredictRootLane } from './lanes';

const configOf = (enabled: boolean, polymarket: boolean, kalshi: boolean) => ({
  enabled,
  venues: { polymarket: { enabled: polymarket }, kalshi: { enabled: kalshi } },
  venueSelection: { enabled: false },
});
const kalshi = configOf(true, false, true);
const list = 'PredictMarketList';

// Kalshi wins only if it is the sole enabled venue and the target does not demand a polymarket
// screen.
it.each([
  [kalshi, undefined, 'kalshi'],
  [configOf(false, false, true), undefined, 'polymarket'],
  [configOf(true, true, true), undefined, 'polymarket'],
  [configOf(true, false, false), undefined, 'polymarket'],
  [kalshi, { screen: 'PredictMarketDetails' }, 'polymarket'],
  [kalshi, { screen: list }, 'kalshi'],
  [kalshi, { screen: list, params: { entryPoint: 'explore', feedId: '' } }, 'kalshi'],
  [kalshi, { screen: list, params: { tab: 'crypto' } }, 'polymarket'],
] as const)('the configuration %j and the target %j lead to %s', (config, target, lane) => {
  expect(resolvePredictRootLane(config, target)).toBe(lane);
});

it('ignores the whole configuration if a part of it is invalid', () => {
  // The schema drops the unknown key `more` instead of rejecting it, so the rest survives.
  expect(parsePredictConfig({ ...kalshi, more: 1 })).toEqual(kalshi);
  for (const odd of [undefined, { value: kalshi }, { ...kalshi, enabled: 'true' }, { ...kalshi, venueSelection: 1 }]) {
    // `toBe` compares identity: the shared default object itself has to come back.
    expect(parsePredictConfig(odd)).toBe(DEFAULT_PREDICT_CONFIG);
  }
});
