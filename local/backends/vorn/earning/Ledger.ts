import type { Hex } from 'viem';
import { parseUnits } from 'viem/utils';
import { VORN_PRICE_USDT, vornTokens } from '../../../chain/vornTokens';
import type { ReferralTree } from '../ReferralTree';
import { levelOf, TEAM_TIERS } from './teamTiers';

export const DAY_MS = 86_400_000;

/** The kinds of earnings, with the wallet's names and their sources. */
export const CATEGORIES = {
  STAKING_REWARD: 'COMPOUND_REWARD',
  CHAIN_CONTRIBUTION: 'BASE_REWARD',
  SHARING: 'REFERRAL_REWARD',
  COMMUNITY: 'TEAM_REWARD',
} as const;
export type Category = keyof typeof CATEGORIES;

export type LedgerEntry = {
  id: string;
  wallet: Hex;
  category: Category;
  vorn: bigint;
  uWad: bigint;
  day: number;
  occurredAt: number;
  /** The dollars and the rate from which the amount was computed, for daily earnings. */
  basis?: { usdt: bigint; rate: Rate };
};
type Rate = readonly [numerator: bigint, denominator: bigint];

const BASE_RATE = [20n, 10_000n] as const;
const REFERRAL_RATE = [1n, 10n] as const;
/** The daily interest on unclaimed points. */
const COMPOUND_RATE = [10n, 10_000n] as const;
export const USDT_TO_WAD = 10n ** 12n;
export const VORN_FOR_USDT = [
  10n ** BigInt(vornTokens.vorn.decimals),
  parseUnits(VORN_PRICE_USDT, vornTokens.usdt.decimals),
] as const;

const share = (amount: bigint, [numerator, denominator]: Rate) => (amount * numerator) / denominator;

type Principals = { principals(): Map<Hex, bigint> };

/** The earnings of every settled day: of positions, and of the inviters of their owners. */
export class Ledger {
  readonly #entries: LedgerEntry[] = [];
  lastSettledDay: number;

  constructor(
    now: number,
    readonly tree: ReferralTree,
    readonly positions: Principals,
  ) {
    this.lastSettledDay = Math.floor(now / DAY_MS) - 1;
  }

  /**
   * Settles a day and returns its entries. `points` are the unclaimed points of each wallet, in the points programme.
   */
  settle(occurredAt: number, day = this.lastSettledDay + 1, points: ReadonlyMap<Hex, bigint> = new Map()) {
    const principals = this.positions.principals();
    const volumes = this.tree.volumesBelow(principals);
    const fresh: LedgerEntry[] = [];
    const credit = (wallet: Hex, category: Category, basisUsdt: bigint, rate: Rate) => {
      const usdt = share(basisUsdt, rate);
      if (usdt === 0n) return;
      fresh.push({
        id: `${day}-${category.toLowerCase()}-${wallet.slice(2, 10).toLowerCase()}`,
        wallet,
        category,
        vorn: share(usdt, VORN_FOR_USDT),
        uWad: usdt * USDT_TO_WAD,
        day,
        occurredAt,
        basis: { usdt: basisUsdt, rate },
      });
    };
    for (const [wallet, principal] of principals) credit(wallet, 'CHAIN_CONTRIBUTION', principal, BASE_RATE);
    for (const wallet of this.tree.wallets) {
      const invited = this.tree.invitedBy(wallet).reduce((sum, one) => sum + (principals.get(one) ?? 0n), 0n);
      credit(wallet, 'SHARING', share(invited, BASE_RATE), REFERRAL_RATE);
      const community = volumes.get(wallet) ?? 0n;
      const tier = TEAM_TIERS.find(({ level }) => level === levelOf(community));
      if (tier) {
        const rate = [BigInt(tier.rateNumerator), BigInt(tier.rateDenominator)] as const;
        credit(wallet, 'COMMUNITY', share(community, BASE_RATE), rate);
      }
    }
    for (const [wallet, uWad] of points) credit(wallet, 'STAKING_REWARD', uWad / USDT_TO_WAD, COMPOUND_RATE);
    this.#entries.push(...fresh);
    this.lastSettledDay = Math.max(day, this.lastSettledDay);
    return fresh;
  }

  entriesOf(wallet: Hex): LedgerEntry[] {
    return this.#entries.filter((entry) => entry.wallet === wallet);
  }
}
