/*
 * Holds the state of the rewards programme in memory: who takes part, which access tokens are
 * open, and when each season runs. A member's points are a growing list of events, and balances,
 * tiers, unlocked rewards and boosts are worked out from it on each call instead of being stored.
 * Joining, referrals, bonus codes and trades therefore all end in the same method that appends an
 * event. Times come from one clock that can be shifted, while the season dates are fixed at
 * construction. Rule violations are thrown as RequestError with a status, which the routes turn
 * into answers.
 */
import { randomUUID } from 'node:crypto';
import { RequestError } from '../../http';
import type { Surroundings } from '../backend';
import {
  BONUS_POINTS,
  createSeasons,
  REFERRAL_POINTS,
  rewardCodes,
  type Season,
  vipTiers,
  WELCOME_POINTS,
} from './catalogue';

/**
 * The value alone counts towards the balance; bonusBips only records which boosts applied when the
 * event was added. Within one member updatedAt rises by at least a second from event to event,
 * while timestamp keeps the stated time and may lie in the past.
 */
export type PointsEvent = {
  id: string;
  seasonId: string;
  type: string;
  timestamp: number;
  updatedAt: number;
  value: number;
  bonusBips: number;
  account: string | null;
  description: string;
};
export type Trade = {
  id: string;
  type: 'SWAP' | 'PERPS';
  title: string;
  timestamp: number;
  volumeUsd: number;
  feeUsd: number;
  pnlUsd: number;
};
export type Prediction = {
  id: string;
  eventId?: string;
  title: string;
  outcome: string;
  timestamp: number;
  costUsd: number;
  valueUsd: number;
  isResolved: boolean;
};
export type Member = {
  id: string;
  /** CAIP-10 ids, in the order in which they joined. */
  accounts: string[];
  referralCode: string;
  referredByCode?: string;
  referees: number;
  isVip: boolean;
  events: PointsEvent[];
  trades: Trade[];
  predictions: Prediction[];
  bonusCodes: Set<string>;
  /**
   * The keys are unlocked ids, made of the member's id, a hyphen and the reward's id.
   */
  claims: Map<string, Record<string, string | undefined>>;
  campaigns: Map<string, { joinedAt: number }>;
  moneyAccount?: string;
  moneyBalanceUsd: number;
  stake?: { amountUsd: number; transactionHash: string };
};

const DAY_MS = 86_400_000;

/** The programme's members, with their accounts and points. */
export class Members {
  readonly seasons: Season[];
  readonly #world: Surroundings;
  readonly #members = new Map<string, Member>();
  readonly #tokens = new Map<string, string>();
  /**
   * Milliseconds added to the surrounding clock; negative when the programme runs behind.
   */
  #lagMs = 0;

  constructor(world: Surroundings) {
    this.#world = world;
    // The dates are set once, from the unshifted clock, so a later shift moves the programme's
    // time through the seasons and not the seasons themselves.
    this.seasons = createSeasons(world.now());
    // These two members exist only to lend their codes. They have no account, so no account id
    // finds them.
    this.#add(rewardCodes.friend);
    this.#add(rewardCodes.vipFriend).isVip = true;
  }

  /** The programme's own clock. */
  now(): number {
    return this.#world.now() + this.#lagMs;
  }

  shiftClock(seconds: number): void {
    // Shifts add up: 60 and then -60 seconds lead back to no lag.
    this.#lagMs += seconds * 1000;
  }

  list(): Member[] {
    return [...this.#members.values()];
  }

  find(accountId: string): Member | undefined {
    // Letter case is ignored, because the same address can be written with or without checksum
    // capitals.
    return this.list().find(({ accounts }) => accounts.some((id) => id.toLowerCase() === accountId.toLowerCase()));
  }

  findByCode(code: string): Member | undefined {
    // Only the input is raised to capitals, so stored codes must be in capitals already.
    return this.list().find(({ referralCode }) => referralCode === code.toUpperCase());
  }

  readToken(token: string | undefined): Member {
    // Both lookups have to succeed, so a revoked token and the token of a member who has left end
    // in the same 403.
    const member = this.#members.get(this.#tokens.get(token ?? '') ?? '');
    if (!member) throw new RequestError(403, 'The access token is not valid');
    return member;
  }

  open(member: Member) {
    const accessToken = randomUUID();
    // Tokens opened earlier stay valid; a member can hold several at once.
    this.#tokens.set(accessToken, member.id);
    const subscription = { id: member.id, features: { vip: { enabled: member.isVip } } };
    return { accessToken, subscription };
  }

  revokeTokens(id?: string): void {
    // Without an id every token goes. Deleting from a Map while iterating over it is well defined
    // in JavaScript.
    for (const [token, owner] of this.#tokens) if (!id || owner === id) this.#tokens.delete(token);
  }

  join(accountId: string, referralCode?: string): Member {
    const member = this.#add(`WAVE${String(this.#members.size * 7 + 11).padStart(3, '0')}`);
    // The account has to be there before the points, since a SWAP event notes the member's first
    // account.
    member.accounts.push(accountId);
    // The 6,400 points pass the 6,000 of the first season's top tier, so the rewards of its lower
    // tiers unlock too.
    const [first, ...later] = this.seasons;
    // Give each new member points in the past season, so that there is a reward to claim.
    this.addPoints(member, { type: 'SWAP', value: 6_400, seasonId: first!.id, at: first!.endDate - 12 * DAY_MS });
    if (later.length > 0) this.addPoints(member, { type: 'SIGN_UP_BONUS', value: WELCOME_POINTS });
    if (referralCode) this.applyReferral(member, referralCode);
    return member;
  }

  leave(member: Member): void {
    this.revokeTokens(member.id);
    this.#members.delete(member.id);
  }

  /**
   * All three checks come before the first change, so a refused code leaves both members as they
   * were. Afterwards each side gets its own event of 250 points.
   */
  applyReferral(member: Member, code: string): void {
    const friend = this.findByCode(code);
    if (!friend) throw new RequestError(400, 'This referral code does not exist');
    if (friend === member) throw new RequestError(400, 'This is your own referral code');
    if (member.referredByCode) throw new RequestError(409, 'You have used a referral code already');
    member.referredByCode = friend.referralCode;
    friend.referees += 1;
    for (const one of [friend, member]) this.addPoints(one, { type: 'REFERRAL', value: REFERRAL_POINTS });
  }

  applyBonus(member: Member, code: string): void {
    if (code.toUpperCase() !== rewardCodes.bonus) throw new RequestError(400, 'This bonus code does not exist');
    if (member.bonusCodes.has(rewardCodes.bonus)) throw new RequestError(409, 'You have used this bonus code already');
    member.bonusCodes.add(rewardCodes.bonus);
    this.addPoints(member, { type: 'BONUS_CODE', value: BONUS_POINTS });
  }

  currentSeason(): Season | undefined {
    const now = this.now();
    // The start is included and the end is not, so at the moment where one season ends and the
    // next begins only the later one matches.
    return this.seasons.find(({ startDate, endDate }) => startDate <= now && now < endDate);
  }

  addPoints(
    member: Member,
    {
      type,
      value,
      seasonId = this.currentSeason()?.id,
      at = this.now(),
      description = '',
    }: { type: string; value: number; seasonId?: string; at?: number; description?: string },
  ): void {
    if (!seasonId) throw new RequestError(400, 'No season is running');
    // The sum is frozen into the event: a boost claimed later leaves earlier events alone. In the
    // second season it is 1,000, or 3,000 once the points boost has been claimed.
    const bonusBips = this.boostsOf(member, seasonId).reduce((sum, { boostBips }) => sum + boostBips, 0);
    const account = type === 'SWAP' || type === 'PERPS' ? (member.accounts[0] ?? null) : null;
    // The latest time is sought across all seasons. With a last event at 10,000 and a new one at
    // 10,000, the new one gets 11,000.
    const last = member.events.reduce((time, { updatedAt }) => Math.max(time, updatedAt), 0);
    // Each event needs its own time: clients page by it.
    const updatedAt = Math.max(at, last + 1_000);
    member.events.push({
      id: randomUUID(),
      seasonId,
      type,
      timestamp: at,
      updatedAt,
      value,
      bonusBips,
      account,
      description,
    });
  }

  addTrade(member: Member, trade: Omit<Trade, 'id' | 'timestamp'>): void {
    member.trades.push({ ...trade, id: randomUUID(), timestamp: this.now() });
    // A volume of $1,000 brings 800 points as a swap and 100 as a perps trade. Without a running
    // season the trade is still kept, and the check avoids the error that addPoints would throw.
    const value = Math.round(trade.volumeUsd * (trade.type === 'SWAP' ? 0.8 : 0.1));
    if (this.currentSeason()) this.addPoints(member, { type: trade.type, value, description: trade.title });
  }

  balanceOf(member: Member, seasonId: string): number {
    return member.events.reduce((sum, event) => sum + (event.seasonId === seasonId ? event.value : 0), 0);
  }

  eventsOf(member: Member, seasonId: string, type?: string): PointsEvent[] {
    // The filter makes a new array, so sorting newest first does not reorder the member's own
    // list.
    return member.events
      .filter((event) => event.seasonId === seasonId && (!type || event.type === type))
      .sort((a, b) => b.updatedAt - a.updatedAt);
  }

  tierOf(member: Member, season: Season) {
    const balance = this.balanceOf(member, season.id);
    // Relies on tiers in rising order with the first at 0; a balance below zero would find none.
    return season.tiers.findLast(({ pointsNeeded }) => pointsNeeded <= balance)!;
  }

  unlockedOf(member: Member, season: Season) {
    const balance = this.balanceOf(member, season.id);
    const rewards = season.tiers
      .filter(({ pointsNeeded }) => pointsNeeded <= balance)
      .flatMap(({ rewards }) => rewards);
    // The member's id in front keeps the same reward apart between members.
    return rewards.map((reward) => ({ ...reward, unlockedId: `${member.id}-${reward.id}` }));
  }

  boostsOf(member: Member, seasonId: string) {
    const season = this.seasons.find(({ id }) => id === seasonId);
    const early = { id: 'early-tide', name: 'Early tide', iconName: 'Clock', boostBips: 1_000, endDate: null };
    const claimed = this.#unlockedIds(member).has('s2-boost');
    const own = { id: 'claimed', name: '20 % more points', iconName: 'Rocket', boostBips: 2_000, endDate: null };
    return season === this.seasons[0] ? [] : [early, ...(claimed ? [own] : [])];
  }

  #unlockedIds(member: Member): Set<string> {
    // Cuts off the member's id and one hyphen by length, because both ids contain hyphens
    // themselves.
    return new Set([...member.claims.keys()].map((id) => id.slice(member.id.length + 1)));
  }

  vipTierOf(member: Member) {
    if (!member.isVip) return undefined;
    const volume = this.volumeOf(member);
    // Swaps and perps both count for the volume, and the first tier starts at 0, so a VIP without
    // trades is in tier 1.
    return vipTiers.findLast(({ minVolumeUsd }) => minVolumeUsd <= volume)!;
  }

  volumeOf(member: Member): number {
    return member.trades.reduce((sum, { volumeUsd }) => sum + volumeUsd, 0);
  }

  #add(referralCode: string): Member {
    const member: Member = {
      id: randomUUID(),
      accounts: [],
      referralCode,
      referees: 0,
      isVip: false,
      events: [],
      trades: [],
      predictions: [],
      bonusCodes: new Set(),
      claims: new Map(),
      campaigns: new Map(),
      moneyBalanceUsd: 0,
    };
    // The map keeps the order of insertion, which is what makes the last entry of the list the
    // newest member.
    this.#members.set(member.id, member);
    return member;
  }
}
