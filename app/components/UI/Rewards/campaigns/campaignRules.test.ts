/*
 * Pins down the rules behind the campaign screens: region limits, prize progress, leaderboard
 * layout, date headers, holding deadlines, campaign status, token balances and winner texts. Each
 * test feeds plain data to functions that need no rendering and compares the whole result or a
 * readable digest of it. Two of the tests depend on time: one freezes the clock with fake timers,
 * the other puts the clock of the phone ahead.
 */
import type { Campaign, PitchPosition } from '@nembra/rewards-controller';
import { setClockAhead } from '@nembra/test-kit';
import { expect, it, vi } from 'vitest';
import { interpolateFirstPredictOnUsTradeDescription } from '../firstPrediction/interpolateFirstPredictOnUsTradeDescription';
import { getCampaignStatus } from './campaignKinds';
import { arrangeEntries } from './leaderboard/arrangeEntries';
import { findHolders, isCampaignIneligible, sumBalances, type TokenBalances } from './ondo/holdingRules';
import { composeWinningMail } from './outcome/composeWinningMail';
import { groupPositionsByDate } from './portfolio/groupByDate';
import { BREAKPOINTS, computePrizePoolProgress, toPrizePoolMilestones } from './prizePool';
import { formatWeekTitle } from './sweepstakes/placeholders';
import { getCampaignGeoRestriction } from './useCampaignGeoRestriction';

// Codes match whatever their case, and a bare country covers its regions, so "us" excludes US-CA
// while US-NY does not. An unknown location is restricted as soon as either list names a place,
// and free only if there is nothing to check.
it.each([
  { location: 'us-ny', excluded: ['US-NY'], isRestricted: true },
  { location: 'US-CA', excluded: ['US-NY'], isRestricted: false },
  { location: 'US-CA', excluded: ['us'], isRestricted: true },
  { location: undefined, excluded: [], isRestricted: false },
  { location: undefined, excluded: ['US'], isRestricted: true },
  { location: undefined, excluded: [], blocked: ['GB'], isRestricted: true },
  { location: 'GB-ENG', excluded: [], blocked: ['GB'], isRestricted: true },
])('from $location, where $excluded and $blocked are out: $isRestricted', ({ location, excluded, blocked, ...is }) => {
  const campaign = { excludedRegions: excluded };
  // Stays undefined for the rows without a blocked list, which covers campaigns that pass no such
  // set.
  const blockedCountries = blocked && new Set(blocked);
  const known = getCampaignGeoRestriction({ campaign, location, isLookedUp: true, blockedCountries });
  expect(known).toEqual({ isGeoRestricted: is.isRestricted, isGeoLoading: false });
  // Until the location has been looked up, the answer is restricted and loading for each row, even
  // for those that end up free. A caller must read both flags before telling the user about a
  // restriction.
  const asked = getCampaignGeoRestriction({ campaign, location, isLookedUp: false, blockedCountries });
  expect(asked).toEqual({ isGeoRestricted: true, isGeoLoading: true });
});

it('computes the progress to the next prize', () => {
  const read = (volume: number) => computePrizePoolProgress(BREAKPOINTS, volume, ({ threshold }) => threshold);
  // Progress runs between two thresholds and not from zero. A quarter fits a current threshold of
  // 1,500,000: 500,000 of the 2,000,000 dollars up to 3,500,000 have been covered.
  expect(read(2_000_000)).toEqual({
    progress: 0.25,
    currentPrize: 50_000,
    nextPrize: 75_000,
    nextThreshold: 3_500_000,
    isMaxTier: false,
  });
  // Past the last threshold the progress stays at 1 and there is no next prize, while
  // nextThreshold keeps the last value, 6,000,000.
  expect(read(7e6)).toMatchObject({ progress: 1, nextPrize: null, nextThreshold: 6e6, isMaxTier: true });
  const toMilestones = (thresholdsUsd: number[]) =>
    toPrizePoolMilestones({ thresholdsUsd, poolScheduleUsd: [5_000], unlockedPoolUsd: 9_000 }).map(Object.values);
  // The second threshold has no amount of its own in the schedule, so it takes the unlocked pool
  // of 9,000.
  expect(toMilestones([0, 10_000])).toEqual([
    [0, 5_000],
    [10_000, 9_000],
  ]);
  // If the thresholds do not begin at 0, a milestone at 0 with the first scheduled amount is put
  // in front. The threshold of 10,000 still gets its own scheduled 5,000, so the unlocked pool is
  // not used here.
  expect(toMilestones([10_000])).toEqual([
    [0, 5_000],
    [10_000, 5_000],
  ]);
});

it("shows the top, a gap, and the member among the neighbours, even if the list is older than the member's rank", () => {
  // The referral code tells where an entry came from: C1 to C5 are from the list, while before, me
  // and after are from the member's own place.
  const entry = (rank: number, referralCode = `C${rank}`) => ({ rank, referralCode, value: 1, isQualified: true });
  const entries = [1, 2, 3, 4, 5].map((rank) => entry(rank));
  const read = (rank: number, topCount = 3) =>
    arrangeEntries({
      entries,
      place: { rank, neighbors: [entry(rank - 1, 'before'), entry(rank, 'me'), entry(rank + 1, 'after')] },
      topCount,
      reach: 1,
    }).map((item) =>
      item.kind === 'separator' ? '…' : `${item.entry.rank} ${item.entry.referralCode}${item.isOwn ? '!' : ''}`,
    );
  // Rank 34 lies far beyond the top three, so a separator comes between them and the neighbours.
  // The exclamation mark stands for isOwn.
  expect(read(34)).toEqual(['1 C1', '2 C2', '3 C3', '…', '33 before', '34 me!', '35 after']);
  // Rank 2 falls within the top, so the member is placed there and the listed C2 moves down to 3.
  // No rank appears twice, although the list still had C2 in second place.
  expect(read(2)).toEqual(['1 C1', '2 me!', '3 C2']);
});

it('adds a header to each run of entries of one day', () => {
  // The first entry is already on the next day in UTC, yet it shares a header with the second. No
  // single time zone puts both on that day, so the day is taken as written in each timestamp. The
  // last entry returns to the first day and gets a new header, because runs are grouped and not
  // whole days.
  const days = ['2025-05-01T23:30:00-08:00', '2025-05-01T01:00:00Z', '2025-05-02T00:00:00Z', '2025-05-01T00:00:00Z'];
  const items = groupPositionsByDate(days.map((fillDate) => ({ fillDate }) as PitchPosition));
  expect(items.map((item) => (item.kind === 'position' ? item.index : item.label))).toEqual([
    'May 1, 2025',
    0,
    1,
    'May 2, 2025',
    2,
    'May 1, 2025',
    3,
  ]);
});

it('counts the remaining days for holding', () => {
  // The clock is frozen because the result depends on the time left. An end 8 days and 21 hours
  // away is still enough, 7 days and 21 hours is not, unless the member is exempt. A campaign that
  // is already over does not count as ineligible.
  vi.useFakeTimers({ now: Date.parse('2026-03-01T15:00:00Z') });
  const until = (endDate: string) => ({ startDate: '2026-02-01T00:00:00Z', endDate }) as Campaign;
  expect(isCampaignIneligible(until('2026-03-10T12:00:00Z'), false)).toBe(false);
  expect(isCampaignIneligible(until('2026-03-09T12:00:00Z'), false)).toBe(true);
  expect(isCampaignIneligible(until('2026-03-09T12:00:00Z'), true)).toBe(false);
  expect(isCampaignIneligible(until('2026-02-20T12:00:00Z'), false)).toBe(false);
  vi.useRealTimers();
});

it('a campaign runs until its own end, whatever the clock of the phone says', async () => {
  // The phone is two days ahead. An end one day before its clock is thus still a day away in
  // corrected time, while an end three days before it has passed by a day.
  await setClockAhead(2 * 86_400_000);
  const startDate = new Date(0).toISOString();
  const endsIn = (ms: number) => ({ startDate, endDate: new Date(Date.now() + ms).toISOString() });
  expect(getCampaignStatus(endsIn(-86_400_000))).toBe('active');
  expect(getCampaignStatus(endsIn(-3 * 86_400_000))).toBe('complete');
});

it('finds the holders of an asset, and how much they have', () => {
  // Mixed case on purpose: the first account stores the token in lower case and must still be
  // found.
  const token = '0x00000000000000000000000000000000000000Aa';
  const [first, second, third] = ['11', '22', '33'].map((pair) => `0x${pair.repeat(20)}`) as [string, string, string];
  // The second account has zero on the chain in question and a balance only on another one, and
  // the third has no entry, so neither is a holder. The amount of the first is 1.5 tokens at 18
  // decimals, which the sum prints with six digits.
  const balances: TokenBalances = {
    [first]: { '0x1': { [token.toLowerCase()]: '0x14d1120d7b160000' } },
    [second]: { '0x1': { [token]: '0x0' }, '0xa': { [token]: '0x1' } },
  };
  const accounts = [first, second, third].map((address) => `eip155:1:${address}`);
  const tokenAsset = `eip155:1/erc20:${token}`;
  expect(findHolders(tokenAsset, accounts, balances)).toEqual([first]);
  expect(findHolders('solana:5eykt4UsFv8P8NJdTREpY1vzqKqZKvdp/token:abc', accounts, balances)).toEqual([]);
  expect(sumBalances({ tokenAsset, addresses: [first, second], balances })).toBe('1.500000');
});

it("composes the winner's mail, and fills only the first placeholder", () => {
  // The ampersand checks the encoding: left bare in the URL, it would cut the subject short when
  // the parameters are parsed.
  const mail = { campaignName: 'Cup & Co', prizeEmail: 'prizes@example.com' };
  const read = (url: string) => Object.fromEntries(new URL(url).searchParams);
  expect(read(composeWinningMail({ ...mail, winningCode: 'WIN-1' })).subject).toMatch(/Cup & Co - WIN-1$/);
  expect(read(composeWinningMail(mail))).toEqual({
    subject: expect.not.stringContaining(' - '),
    body: expect.stringContaining('—'),
  });
  // The week title fills the first placeholder alone, while the offer below fills both amounts.
  // The outcome "$& up" must come out literally, although a replacement string would read "$&" as
  // the matched text.
  expect(formatWeekTitle('{number} of {number}', 3)).toBe('3 of {number}');
  const offer = '{amount} on {outcome}, {amount}';
  expect(interpolateFirstPredictOnUsTradeDescription(offer, '$5', '$& up')).toBe('$5 on $& up, $5');
});
