/*
 * Checks progress halfway to the next level, below the current level's threshold, at the top level
 * and without a level.
 */
import { expect, it } from 'vitest';
import { getCommunityProgress } from './getCommunityProgress';

const tiers = [
  { level: 'V2', threshold: '5000' },
  { level: 'V1', threshold: '1000' },
];

it.each([
  ['V1', 3000, { progress: 0.5, nextLevel: 'V2', nextThreshold: '5000' }],
  ['V1', 500, { progress: 0 }],
  ['V2', 9000, { progress: 1 }],
  [undefined, 250, { progress: 0.25, nextLevel: 'V1' }],
])('with level %s and %s dollars, a community has the progress %o', (teamLevel, dollars, expected) => {
  // Six zeros undo the six decimals: 3000 becomes "3000000000", which is read as 3000 again.
  const data = { communityUsdtRaw: `${dollars}000000`, usdtDecimals: 6, teamLevel, teamTiers: tiers };
  expect(getCommunityProgress(data)).toMatchObject(expected);
});
