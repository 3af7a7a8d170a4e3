/*
 * Answers a rewards backend's questions about its campaigns: who takes part, who won, how members
 * rank and how large the prize pools are. Answers are calculated on request from the members'
 * records and the members' clock, and the leaderboards mix those members with 240 entries made by
 * formula. The stock competition also reads balances from chain 1 and remembers how they changed
 * between readings, so its history depends on when it is asked. Named winners and published draws
 * are set by separate calls and kept in memory by campaign.
 */
import type { Address } from 'viem';
import { erc20Abi } from 'viem';
import { formatUnits } from 'viem/utils';
import { judgedTokens } from '../../chain/judgedTokens';
import { RequestError } from '../../http';
import type { Surroundings } from '../backend';
import { createPrices } from '../prices';
import { type CampaignKind, createCampaigns, type LocalCampaign, STOCK_ASSET } from './catalogue';
import type { Member, Members } from './Members';

const DAY_MS = 86_400_000;
const CROWD = 240;
const REQUIRED_DAYS = 10;
const MIN_VOLUME_USD = 25_000;
const MIN_MARKETS = 5;
const ENTRY_THRESHOLD_USD = 100;
const NEIGHBORS = 2;
const stock = judgedTokens.stock;

type Winner = { rank: number; prizeUsd: number; winningCode: string };
type Movement = { timestamp: number; type: 'DEPOSIT' | 'WITHDRAW'; usdValue: number };
/** A member's holdings in a campaign. */
type Holding = { units: bigint; movements: Movement[] };

/**
 * Competitions and prize draws. Members' figures come from their real activity; the other participants are invented.
 */
export class Campaigns {
  readonly list: LocalCampaign[];
  readonly #world: Surroundings;
  readonly #members: Members;
  readonly #winners = new Map<string, Map<string, Winner>>();
  readonly #drawn = new Set<string>();
  /**
   * Keyed by campaign id and member id together, so the same member has a separate history in each
   * campaign.
   */
  readonly #holdings = new Map<string, Holding>();

  constructor(world: Surroundings, members: Members) {
    this.#world = world;
    this.#members = members;
    this.list = createCampaigns(world.now());
  }

  /**
   * With a type given, a campaign of another kind counts as missing. Several methods below call
   * this only for that 404 and ignore the result.
   */
  find(id: string, type?: CampaignKind): LocalCampaign {
    const found = this.list.find((campaign) => campaign.id === id && (!type || campaign.type === type));
    if (!found) throw new RequestError(404, 'There is no such campaign');
    return found;
  }

  end(id: string): void {
    const campaign = this.find(id);
    // Use the earlier of both clocks: if the simulated clock was moved ahead, the phones would see the campaign run
    // on for days.
    campaign.endDate = Math.min(this.#members.now(), Date.now());
    // Ending a campaign that has not begun would put its start after its end, so the start moves
    // to one millisecond before the end.
    campaign.startDate = Math.min(campaign.startDate, campaign.endDate - 1);
  }

  join(id: string, member: Member) {
    const { startDate, endDate } = this.find(id);
    const now = this.#members.now();
    // The start belongs to the campaign and the end does not: joining exactly at endDate fails.
    if (now < startDate || now >= endDate) throw new RequestError(400, 'This campaign is not running');
    // Joining twice is harmless and keeps the first joinedAt, from which sweepstakesStats counts
    // the days.
    if (!member.campaigns.has(id)) member.campaigns.set(id, { joinedAt: now });
    return this.statusOf(id, member);
  }

  statusOf(id: string, member: Member) {
    this.find(id);
    const joined = this.#members.list().filter(({ campaigns }) => campaigns.has(id)).length;
    // The invented crowd always counts as joined: with two real members the result is 242.
    return { optedIn: member.campaigns.has(id), participantCount: CROWD + joined };
  }

  nameWinners(id: string, winners: { member: Member; rank: number; prizeUsd: number }[]): void {
    const named = winners.map(({ member, rank, prizeUsd }): [string, Winner] => [
      member.id,
      { rank, prizeUsd, winningCode: `WIN-${member.referralCode}-${rank}` },
    ]);
    // Replaces winners named earlier for this campaign. An empty list still counts as a result:
    // outcomeOf then answers 'lost' instead of 'pending'.
    this.#winners.set(this.find(id).id, new Map(named));
  }

  /**
   * Null means that the member never joined or the campaign still runs. After the end, the status
   * is 'pending' until nameWinners has been called, and then 'won' or 'lost'.
   */
  outcomeOf(id: string, member: Member) {
    const { endDate } = this.find(id);
    if (!member.campaigns.has(id) || this.#members.now() < endDate) return null;
    const winners = this.#winners.get(id);
    const nothing = { rank: null, prizeUsd: null, winningCode: null, prizeEmail: null };
    if (!winners) return { ...nothing, status: 'pending' };
    const won = winners.get(member.id);
    // The nulls are spread first so that the winner's figures replace them, while prizeEmail stays
    // null even for a winner.
    return won ? { ...nothing, ...won, status: 'won' } : { ...nothing, status: 'lost' };
  }

  // Holding stocks as tokens

  async ondoLeaderboard(id: string) {
    const { details } = this.find(id, 'ONDO_HOLDING');
    const own = await Promise.all(this.#joined(id).map((member) => this.#readHolding(id, member)));
    const tiers = (details.tiers as { name: string }[]).map(({ name }, tier) => {
      // Each tier gets its own crowd, with slightly lower returns in later tiers. In the second
      // tier (index 1), the entry at index 60 has share 0.25 and gets 0.31 - 0.1 - 0.01 = 0.2.
      // Real members appear only in the tier that their holding projects.
      const entries = rankBy('rateOfReturn', [
        ...crowd((share, index) => ({
          rateOfReturn: round(0.31 - 0.4 * share - tier * 0.01, 4),
          qualified: index % 9 !== 4,
        })),
        ...own.filter(({ projectedTier }) => projectedTier === name).map(({ entry }) => entry),
      ]);
      // Only the best 100 are listed, but totalParticipants counts the whole tier, crowd included.
      return [name, { entries: entries.slice(0, 100), totalParticipants: entries.length }] as const;
    });
    return { campaignId: id, computedAt: this.#now(), tiers: Object.fromEntries(tiers) };
  }

  async ondoPosition(id: string, member: Member) {
    this.find(id, 'ONDO_HOLDING');
    if (!member.campaigns.has(id)) return null;
    const { projectedTier, entry, netDeposit, qualifiedDays } = await this.#readHolding(id, member);
    if (netDeposit <= 0) return null;
    // This reads the member's holding a second time, which adds no movement unless the balance
    // changed in between.
    const { tiers } = await this.ondoLeaderboard(id);
    const { entries, totalParticipants } = tiers[projectedTier]!;
    const { rank, neighbors } = place(entries, member.referralCode);
    const { rateOfReturn, qualified } = entry;
    const figures = { rateOfReturn, netDeposit, qualifiedDays, qualified };
    return { projectedTier, rank, totalParticipants, ...figures, neighbors, computedAt: this.#now() };
  }

  async ondoPortfolio(id: string, member: Member) {
    this.find(id, 'ONDO_HOLDING');
    if (!member.campaigns.has(id)) return null;
    const { units, valueUsd, netDeposit, entry } = await this.#readHolding(id, member);
    // A member who sold everything still has movements for ondoActivity, but no position to show
    // here.
    if (units === 0n) return null;
    // The net deposit serves as the cost: 200 dollars put in and now worth 230 give a profit of
    // 30.
    const pnlUsd = round(valueUsd - netDeposit);
    const position = {
      tokenAsset: STOCK_ASSET,
      tokenSymbol: stock.symbol,
      tokenName: stock.name,
      units: formatUnits(units, stock.decimals),
      valueUsd,
      costUsd: netDeposit,
      pnlUsd,
    };
    const summary = { valueUsd, netDepositUsd: netDeposit, pnlUsd, rateOfReturn: entry.rateOfReturn };
    return { positions: [position], summary, computedAt: this.#now() };
  }

  async ondoActivity(id: string, member: Member) {
    this.find(id, 'ONDO_HOLDING');
    if (!member.campaigns.has(id)) return [];
    const { movements } = await this.#readHolding(id, member);
    // Newest first. toReversed makes a copy, which matters because #readHolding takes the first
    // stored movement as the oldest.
    return movements.toReversed().map(({ timestamp, type, usdValue }) => ({
      timestamp: new Date(timestamp).toISOString(),
      type,
      tokenSymbol: stock.symbol,
      tokenName: stock.name,
      usdValue,
    }));
  }

  async ondoDeposits(id: string) {
    this.find(id, 'ONDO_HOLDING');
    const own = await Promise.all(this.#joined(id).map((member) => this.#readHolding(id, member)));
    // Withdrawals are negative movements, so they lower this total. The result is text with two
    // decimals, "2140000.00" when no member holds anything.
    return { totalUsdDeposited: (2_140_000 + own.reduce((sum, { netDeposit }) => sum + netDeposit, 0)).toFixed(2) };
  }

  /** Reads a member's balance from the chain, and records the change since the last reading. */
  async #readHolding(id: string, member: Member) {
    const price = this.#world.use(createPrices).dollarsOf(STOCK_ASSET) ?? 0;
    const units = await this.#readUnits(member);
    const key = `${id} ${member.id}`;
    // The first reading compares with zero, so a balance that the member already had is recorded
    // as one deposit at that moment. There is no await between this lookup and the update below,
    // so two overlapping readings of the same balance record one movement.
    const known = this.#holdings.get(key) ?? { units: 0n, movements: [] };
    if (units !== known.units) {
      // Valued at the price of this reading and stored with its sign: going from 2 to 5 units at
      // 10 dollars adds 30, and going on to 1 unit adds -40. Later price changes don't alter
      // recorded movements, which is what makes a return measurable.
      const usdValue = round(Number(formatUnits(units - known.units, stock.decimals)) * price);
      const type = usdValue > 0 ? 'DEPOSIT' : 'WITHDRAW';
      known.movements.push({ timestamp: this.#members.now(), type, usdValue });
      known.units = units;
      this.#holdings.set(key, known);
    }
    const netDeposit = round(known.movements.reduce((sum, { usdValue }) => sum + usdValue, 0));
    const valueUsd = round(Number(formatUnits(units, stock.decimals)) * price);
    const tiers = this.find(id).details.tiers as { name: string; minNetDeposit: number }[];
    // Picks the last tier whose minimum is met, which is the highest one reached as long as the
    // tiers are listed from low to high.
    const tier = tiers.findLast(({ minNetDeposit }) => minNetDeposit <= netDeposit);
    const first = known.movements[0]?.timestamp;
    // Counts full days since the first recorded movement, not since joining: 10.9 days give 10,
    // which is just enough for REQUIRED_DAYS. Below the lowest tier it is 0.
    const qualifiedDays = tier && first ? Math.floor((this.#members.now() - first) / DAY_MS) : 0;
    // The guard avoids dividing by zero, and a member who took out more than they put in gets 0.
    // With 200 deposited and a value of 230 the rate is 0.15.
    const rateOfReturn = netDeposit > 0 ? round((valueUsd - netDeposit) / netDeposit, 4) : 0;
    const entry = { referralCode: member.referralCode, rateOfReturn, qualified: qualifiedDays >= REQUIRED_DAYS };
    // A member below every minimum is placed in the first tier, so they still appear on a
    // leaderboard, though not as qualified.
    const projectedTier = (tier ?? tiers[0]!).name;
    return { units, valueUsd, netDeposit, qualifiedDays, entry, projectedTier, movements: known.movements };
  }

  async #readUnits({ accounts }: Member): Promise<bigint> {
    // A chain that was never started has no balances; reading them would start it.
    if (!this.#world.hasChainStarted(1)) return 0n;
    // Account ids have the form namespace:chain:address, so the third part is the address.
    // Accounts outside eip155 can't hold this token and are skipped.
    const owners = accounts.filter((id) => id.startsWith('eip155:')).map((id) => id.split(':')[2] as Address);
    const read = (owner: Address) =>
      this.#world
        .chain(1)
        .readContract({ address: stock.address, abi: erc20Abi, functionName: 'balanceOf', args: [owner] });
    // Starting from 0n gives a member without such accounts a zero balance instead of an error
    // from reduce.
    return (await Promise.all(owners.map(read))).reduce((sum, units) => sum + units, 0n);
  }

  // Trading perps

  perpsLeaderboard(id: string) {
    this.find(id, 'PERPS_TRADING');
    // The crowd's results fall steeply at first and then flatten: index 0 earns 48,000, index 120
    // (share 0.5) about 1,770, and the last ones lose money. Real members are ranked even when
    // their volume is too small to qualify.
    const entries = rankBy('pnl', [
      ...crowd((share, index) => ({ pnl: round(48_000 - 61_000 * share ** 0.4), qualified: index % 7 !== 3 })),
      ...this.#joined(id).map((member) => {
        const { pnl, volume } = this.#perpsOf(id, member);
        return { referralCode: member.referralCode, pnl, qualified: volume >= MIN_VOLUME_USD };
      }),
    ]);
    // `entries` is cut to 100 while `all` is complete, because perpsPosition needs a rank for
    // members further down too.
    return {
      campaignId: id,
      computedAt: this.#now(),
      entries: entries.slice(0, 100),
      totalParticipants: entries.length,
      minVolumeForEligibility: MIN_VOLUME_USD,
      all: entries,
    };
  }

  perpsPosition(id: string, member: Member) {
    const { all, totalParticipants, computedAt } = this.perpsLeaderboard(id);
    const { pnl, volume, count } = this.#perpsOf(id, member);
    // Checked before place is called, since a member who has not joined is missing from the
    // ranking.
    if (!member.campaigns.has(id) || count === 0) return null;
    return {
      ...place(all, member.referralCode),
      totalParticipants,
      pnl,
      volume,
      eligible: volume >= MIN_VOLUME_USD,
      minVolumeForEligibility: MIN_VOLUME_USD,
      computedAt,
    };
  }

  perpsVolume(id: string) {
    this.find(id, 'PERPS_TRADING');
    const own = this.#joined(id).reduce((sum, member) => sum + this.#perpsOf(id, member).volume, 0);
    return { totalUsdVolume: (41_300_000 + own).toFixed(2) };
  }

  #perpsOf(id: string, member: Member) {
    const { startDate, endDate } = this.find(id);
    // Membership is not considered here, so trades made after the campaign's start but before the
    // member joined count as well.
    const trades = member.trades.filter(
      ({ type, timestamp }) => type === 'PERPS' && timestamp >= startDate && timestamp < endDate,
    );
    const sum = (field: 'pnlUsd' | 'volumeUsd') => round(trades.reduce((total, trade) => total + trade[field], 0));
    return { pnl: sum('pnlUsd'), volume: sum('volumeUsd'), count: trades.length };
  }

  // Predicting

  pitchLeaderboard(id: string) {
    this.find(id, 'PREDICT_THE_PITCH');
    // A roi of 2.4 means a gain of 240 percent; the crowd starts there and falls below zero
    // towards its end.
    const entries = rankBy('roi', [
      ...crowd((share) => ({ roi: round(2.4 - 3.1 * share ** 0.6, 4) })),
      ...this.#joined(id).map((member) => ({ referralCode: member.referralCode, roi: this.#pitchOf(member).roi })),
    ]);
    return {
      campaignId: id,
      computedAt: this.#now(),
      entries: entries.slice(0, 100),
      totalParticipants: entries.length,
      all: entries,
    };
  }

  pitchPosition(id: string, member: Member) {
    const { all, totalParticipants, computedAt } = this.pitchLeaderboard(id);
    if (!member.campaigns.has(id) || member.predictions.length === 0) return null;
    const { roi, pnl, volume, marketsTraded } = this.#pitchOf(member);
    return {
      ...place(all, member.referralCode),
      totalParticipants,
      roi,
      pnl,
      volume,
      eligible: marketsTraded >= MIN_MARKETS,
      computedAt,
      marketsTraded,
      minimumMarketsTraded: MIN_MARKETS,
    };
  }

  pitchPositions(id: string, member: Member) {
    this.find(id, 'PREDICT_THE_PITCH');
    // Someone who has not joined gets two empty lists, where pitchPosition answers null.
    const shown = member.campaigns.has(id) ? member.predictions.toReversed() : [];
    const describe = (isResolved: boolean) =>
      shown
        .filter((prediction) => prediction.isResolved === isResolved)
        .map(({ id: outcomeAssetId, eventId, title, outcome, timestamp, costUsd, valueUsd }) => ({
          outcomeAssetId,
          eventId,
          conditionName: title,
          outcome,
          fillDate: new Date(timestamp).toISOString(),
          costUsd,
          valueUsd,
          pnlUsd: round(valueUsd - costUsd),
        }));
    return { openPositions: describe(false), resolvedPositions: describe(true), computedAt: this.#now() };
  }

  pitchPrizePool(id: string) {
    this.find(id, 'PREDICT_THE_PITCH');
    const own = this.#joined(id).reduce((sum, member) => sum + this.#pitchOf(member).volume, 0);
    // Without any member volume, 312,000 passes the 250,000 threshold but not 500,000, so 20,000
    // is unlocked.
    const pool = unlock(312_000 + own, [0, 250_000, 500_000, 1_000_000], [10_000, 20_000, 35_000, 50_000]);
    // Each prize is for one rank, and the parts add up to the whole: 0.25 + 4 × 0.1 + 0.35. Of a
    // pool of 20,000, rank 1 gets 5,000, ranks 2 to 5 get 2,000 each and ranks 6 to 20 get 466.67
    // each.
    const share = (part: number) => round(pool.unlockedPoolUsd * part);
    const breakdown = [
      { fromRank: 1, toRank: 1, prizeUsd: share(0.25) },
      { fromRank: 2, toRank: 5, prizeUsd: share(0.1) },
      { fromRank: 6, toRank: 20, prizeUsd: share(0.35 / 15) },
    ];
    return { ...pool, breakdown, computedAt: this.#now() };
  }

  #pitchOf({ predictions }: Member) {
    const volume = predictions.reduce((sum, { costUsd }) => sum + costUsd, 0);
    const pnl = round(predictions.reduce((sum, { costUsd, valueUsd }) => sum + valueUsd - costUsd, 0));
    // Markets are told apart by title, so several predictions under one title count once towards
    // MIN_MARKETS.
    const marketsTraded = new Set(predictions.map(({ title }) => title)).size;
    return { volume, pnl, roi: volume > 0 ? round(pnl / volume, 4) : 0, marketsTraded };
  }

  // The weekly draw

  sweepstakesStats(id: string, member: Member) {
    const { endDate, startDate } = this.find(id, 'MONEY_ACCOUNT_SWEEPSTAKES');
    const now = this.#members.now();
    const joinedAt = member.campaigns.get(id)?.joinedAt;
    const isQualified = joinedAt !== undefined && member.moneyBalanceUsd >= ENTRY_THRESHOLD_USD;
    // The first day counts at once, hence the + 1: someone who joined 2.5 days ago has 3 entries.
    // The count stops growing at endDate. It rests on today's balance alone, so falling below the
    // threshold brings it to 0 and rising above it restores all days.
    const days = isQualified ? Math.floor((Math.min(now, endDate) - Math.max(joinedAt, startDate)) / DAY_MS) + 1 : 0;
    return {
      entryCount: days,
      currentBalanceUsd: member.moneyBalanceUsd,
      yieldEarnedUsd: round(member.moneyBalanceUsd * 0.0008),
      qualifyingDepositsUsd: member.moneyBalanceUsd,
      qualifyingThresholdUsd: ENTRY_THRESHOLD_USD,
      todayStatus: isQualified ? 'qualified' : 'not_yet_qualified',
      daysRemaining: Math.max(0, Math.ceil((endDate - now) / DAY_MS)),
    };
  }

  sweepstakesPrizePool(id: string) {
    this.find(id, 'MONEY_ACCOUNT_SWEEPSTAKES');
    const own = this.#joined(id).reduce((sum, { moneyBalanceUsd }) => sum + moneyBalanceUsd, 0);
    // The crowd's 1,280,000 alone unlocks 5,000; members' balances must add 720,000 to reach the
    // next step.
    const pool = unlock(1_280_000 + own, [0, 1_000_000, 2_000_000], [2_500, 5_000, 10_000]);
    return { ...pool, numberOfWinners: 25, minPrizeUsd: 50, maxPrizeUsd: 1_000 };
  }

  publishDraw(id: string): void {
    // Only makes drawProof answer. The winners themselves come from nameWinners, which can be
    // called before or after this.
    this.#drawn.add(this.find(id, 'MONEY_ACCOUNT_SWEEPSTAKES').id);
  }

  drawProof(id: string) {
    this.find(id, 'MONEY_ACCOUNT_SWEEPSTAKES');
    if (!this.#drawn.has(id)) return null;
    // Entry numbers follow a fixed step: index 0 has entry 5, index 1 has 42 and index 24 has 893,
    // all within totalEntries. The proof is therefore the same on each call.
    const winners = crowd((_, index) => ({ entry: index * 37 + 5 })).slice(0, 25);
    const [removed, ...others] = winners;
    // The crowd's codes end at CREW240, so this one can't also belong to an invented winner.
    const replacement = { entry: 4_012, referralCode: 'CREW251' };
    const named = [...this.#members.list()].flatMap(({ id: memberId, referralCode }) => {
      const won = this.#winners.get(id)?.get(memberId);
      return won ? [{ entry: 1, referralCode, prizeUsd: won.prizeUsd }] : [];
    });
    // The replacement takes the first place of the removed winner, so the list keeps its length of
    // 25. The first five get 500 and the others 50.
    const finalWinners = [replacement, ...others].map((winner, index) => ({
      ...winner,
      prizeUsd: index < 5 ? 500 : 50,
    }));
    // Named members go in front, and the cut at 25 then drops as many invented winners from the
    // end. originalDraw keeps the list from before the replacement.
    return {
      explanation: 'The list of entries was sealed before block 21,000,000, whose hash then chose the winners.',
      originalDraw: { seed: `0x${'5eed'.repeat(16)}`, totalEntries: 8_640, winners },
      finalWinners: [...named, ...finalWinners].slice(0, 25),
      adjustmentTrail: [
        {
          removed: removed!.referralCode,
          replacement: replacement.referralCode,
          reason: 'Lives in an excluded region',
        },
      ],
      addressProof: { root: `0x${'0a'.repeat(32)}`, url: `${this.#world.originOf('rewards')}/entries/${id}` },
    };
  }

  #joined(id: string): Member[] {
    return this.#members.list().filter(({ campaigns }) => campaigns.has(id));
  }

  #now(): string {
    // Taken from the members' clock, which may run ahead of the real one, so that computedAt
    // agrees with the campaign dates.
    return new Date(this.#members.now()).toISOString();
  }
}

type Entry = { referralCode: string };

/** `share` runs from 0 to 1. */
function crowd<Figures>(describe: (share: number, index: number) => Figures): (Figures & Entry)[] {
  // The share is index / 240, so it starts at 0 and ends just below 1. The codes run from CREW001
  // to CREW240.
  return Array.from({ length: CROWD }, (_, index) => ({
    referralCode: `CREW${String(index + 1).padStart(3, '0')}`,
    ...describe(index / CROWD, index),
  }));
}

function rankBy<Field extends string, Ranked extends Entry & Record<Field, number>>(field: Field, entries: Ranked[]) {
  // Sorts the given array in place, so callers should pass a fresh one. Equal values keep their
  // order and still get different ranks, which puts a crowd entry ahead of a member with the same
  // figure.
  return entries.sort((a, b) => b[field] - a[field]).map((entry, index) => ({ ...entry, rank: index + 1 }));
}

function place<Ranked extends Entry & { rank: number }>(entries: Ranked[], referralCode: string) {
  // Expects the entries in rank order. Index 5 gives rank 6 and the entries at 3 to 7, the member
  // included; index 0 gives only three. A code that is not in the list gives rank 0.
  const index = entries.findIndex((entry) => entry.referralCode === referralCode);
  return {
    rank: index + 1,
    neighbors: entries.slice(Math.max(0, index - NEIGHBORS), index + NEIGHBORS + 1),
  };
}

function unlock(totalVolumeUsd: number, thresholdsUsd: number[], poolScheduleUsd: number[]) {
  // The two lists belong together by index and must be equally long. The first threshold has to be
  // 0, or a small total would reach none and leave the pool undefined.
  const reached = thresholdsUsd.findLastIndex((threshold) => threshold <= totalVolumeUsd);
  return { totalVolumeUsd, unlockedPoolUsd: poolScheduleUsd[reached]!, thresholdsUsd, poolScheduleUsd };
}

/**
 * Goes through decimal text, so 466.666 becomes 466.67 and trailing zeros disappear again.
 */
const round = (value: number, digits = 2) => Number(value.toFixed(digits));
