import { VORN_TOKEN_ABI, type VornEarningsLedgerItem } from '@nembra/vorn-protocol';
import type { Hex } from 'viem';
import { VORN_CHAIN_ID, vornTokens } from '../../../chain/vornTokens';
import type { Surroundings } from '../../backend';
import type { Call } from '../calls';
import { type Orders, toTime } from '../programme/Orders';
import type { Payments } from '../programme/Payments';
import type { Positions } from '../programme/Positions';
import type { ReferralTree } from '../ReferralTree';
import { Refusal } from '../refusal';
import { CATEGORIES, type Category, DAY_MS, Ledger, type LedgerEntry, VORN_FOR_USDT } from './Ledger';
import { BUSINESS_EPOCH, PoolBooks } from './PoolBooks';
import { POINTS_EPOCH, PrivateClaims } from './PrivateClaims';
import { StakingBooks } from './StakingBooks';
import { levelOf } from './teamTiers';

type Books = { tree: ReferralTree; orders: Orders; positions: Positions; payments: Payments };
type Answer = (wallet: Hex, call: Call & { id?: string }) => unknown;

const PAGE = 20;
/** The time of day at which a day is settled, counted from its start. */
const SETTLEMENT_MS = 14 * 3_600_000;
const CAP_UWAD = String(10n ** 24n);

/** All earnings of the programme: staking, the daily pool, points and the team. */
export function createEarning(world: Surroundings, { tree, orders, positions, payments }: Books) {
  const ledger = new Ledger(world.now(), tree, positions);
  const staking = new StakingBooks(world);
  const pool = new PoolBooks(world);
  const earnedBy = (wallet: Hex) => ledger.entriesOf(wallet).reduce((sum, { uWad }) => sum + uWad, 0n);
  const privateClaims = new PrivateClaims(world, payments, earnedBy);
  const plays = (...scenarios: string[]) => scenarios.includes(world.scenarioOf('vorn'));
  const keepsPoints = () => plays('private-points', 'changed-claim');

  /** Daily earnings and paid staking rewards, the newest first. */
  const listEntries = async (wallet: Hex): Promise<VornEarningsLedgerItem[]> => {
    const rewards = await staking.rewardsOf(wallet);
    const fromStaking = rewards.map(({ transactionHash, logIndex, args, time }) => ({
      ...toItem('STAKING_REWARD', args.amount, time),
      id: `${transactionHash.slice(2, 18)}-${logIndex}`,
    }));
    const items = [...fromStaking.reverse(), ...ledger.entriesOf(wallet).map(describeEntry).reverse()];
    return items.sort((left, right) => Date.parse(right.occurredAt) - Date.parse(left.occurredAt));
  };

  /** Cuts a list into pages. In the scenario "repeated-cursor" it never ends. */
  const toPage = <Item extends { id?: string; recordId?: string }>(items: Item[], cursor?: string, limit = PAGE) => {
    const idOf = ({ id, recordId }: Item) => id ?? recordId ?? '';
    const start = cursor ? items.findIndex((item) => idOf(item) === cursor) + 1 : 0;
    const page = items.slice(start, start + limit);
    const hasMore = start + page.length < items.length;
    if (plays('repeated-cursor') && items[0]) return { items: page, hasMore: true, nextCursor: idOf(items[0]) };
    const last = page.at(-1);
    return { items: page, hasMore, nextCursor: hasMore && last ? idOf(last) : null };
  };

  const epoch = (name: string) => (plays('changed-epoch') ? `${name}-next` : name);
  const pointsScope = () => ({
    accountingMode: 'PRIVATE_POINTS',
    pointsEpoch: epoch(POINTS_EPOCH),
    pointDecimals: 18,
    chainId: VORN_CHAIN_ID,
  });

  const endpoints: Record<string, Answer> = {
    'GET /me/staking/summary': (wallet, { query }) => staking.summaryOf(wallet, query.poolId),
    'GET /me/staking/records': async (wallet, { query: { status, cursor, limit } }) => {
      const records = await staking.recordsOf(wallet);
      return toPage(
        records.filter((record) => !status || record.status === status),
        cursor,
        Number(limit ?? PAGE),
      );
    },
    'GET /me/daily-pool/account': async (wallet) => ({
      ...(await pool.accountOf(wallet)),
      businessEpoch: epoch(BUSINESS_EPOCH),
    }),
    'GET /me/daily-pool/records': async (wallet, { query: { cursor } }) => ({
      ...toPage(await pool.recordsOf(wallet), cursor),
      businessEpoch: epoch(BUSINESS_EPOCH),
      ledgerRefreshing: plays('indexing'),
    }),
    'GET /me/earnings/summary': async (wallet) => {
      const entries = await listEntries(wallet);
      const sumOf = (items: { amountRaw: string }[]) =>
        String(items.reduce((sum, { amountRaw }) => sum + BigInt(amountRaw), 0n));
      const vorn = { assetId: 'VORN', decimals: vornTokens.vorn.decimals };
      const block = await world.chain(VORN_CHAIN_ID).getBlock();
      const asOf = toTime(world.now());
      const total = sumOf(entries);
      return {
        wallet,
        businessEpoch: epoch(BUSINESS_EPOCH),
        snapshot: { chainId: VORN_CHAIN_ID, blockNumber: Number(block.number), asOf },
        totalsByAsset: [{ ...vorn, symbol: 'VORN', amountRaw: total }],
        valuation: {
          ...vorn,
          amountRaw: total,
          rateNumerator: '1',
          rateDenominator: '1',
          rateVersion: 'local-1',
          valuedAt: asOf,
        },
        // During indexing, the totals of each kind of earnings are not final.
        ...(plays('indexing') && { poolAssetsVornRaw: total }),
        categories: Object.entries(CATEGORIES).map(([category, sourceType]) => ({
          category,
          status: 'AVAILABLE',
          ledgerStatus: plays('indexing') ? 'PENDING' : 'CONFIRMED',
          ...vorn,
          amountRaw: sumOf(entries.filter((entry) => entry.sourceType === sourceType)),
        })),
      };
    },
    'GET /me/earnings/ledger': async (wallet, { query: { category, status, assetId, cursor, limit } }) => {
      const entries = await listEntries(wallet);
      const fitting = entries.filter(
        (entry) =>
          (!category || entry.sourceType === CATEGORIES[category as Category]) &&
          (!status || entry.status === status) &&
          (!assetId || entry.assetId === assetId),
      );
      const page = toPage(fitting, cursor, Number(limit ?? PAGE));
      return { businessEpoch: epoch(BUSINESS_EPOCH), ledgerRefreshing: plays('indexing'), ...page };
    },
    'GET /me/balances': async (wallet) => {
      const chain = world.chain(VORN_CHAIN_ID);
      const token = (address: Hex) => ({ address, abi: VORN_TOKEN_ABI, functionName: 'balanceOf' }) as const;
      const read = async ([name, { address, decimals }]: [string, { address: Hex; decimals: number }]) => {
        const symbol = name.toUpperCase();
        const balance = await chain.readContract({ ...token(address), args: [wallet] });
        return { assetId: symbol, symbol, status: 'AVAILABLE', balanceRaw: String(balance), decimals };
      };
      return { items: await Promise.all(Object.entries(vornTokens).map(read)) };
    },
    'GET /me/team': (wallet) => {
      const bought = orders.volumes();
      const below = tree.volumesBelow(bought);
      const invited = tree.invitedBy(wallet);
      const communityUsdt = below.get(wallet) ?? 0n;
      const sum = (wallets: Hex[]) => wallets.reduce((total, one) => total + (bought.get(one) ?? 0n), 0n);
      return {
        wallet,
        communityUsdtRaw: String(communityUsdt),
        directUsdtRaw: String(sum(invited)),
        usdtDecimals: vornTokens.usdt.decimals,
        teamLevel: levelOf(communityUsdt),
        directReferrals: invited.map((one) => ({
          wallet: one,
          principalUsdtRaw: String(bought.get(one) ?? 0n),
          teamPerformanceUsdtRaw: String(below.get(one) ?? 0n),
          branchPerformanceUsdtRaw: String((bought.get(one) ?? 0n) + (below.get(one) ?? 0n)),
          effective: (bought.get(one) ?? 0n) > 0n,
        })),
      };
    },
    'GET /me/points/account': (wallet) => {
      const { balance, held, available } = privateClaims.balanceOf(wallet);
      const entries = ledger.entriesOf(wallet);
      const sumOf = (category: string) =>
        entries.reduce((sum, entry) => sum + (entry.category === category ? entry.uWad : 0n), 0n);
      return {
        ...pointsScope(),
        claimsEnabled: true,
        categories: Object.entries(CATEGORIES).map(([category, entryType]) => ({
          category: entryType,
          amountUWad: String(sumOf(category)),
        })),
        account: {
          epoch: epoch(POINTS_EPOCH),
          wallet,
          balanceUWad: String(balance),
          heldUWad: String(held),
          availableUWad: String(available),
          lifetimeIssuedUWad: String(earnedBy(wallet)),
          capLimitUWad: CAP_UWAD,
          lastSettledDay: ledger.lastSettledDay,
          status: 'ACTIVE',
        },
      };
    },
    'GET /me/points/ledger': (wallet, { query: { cursor } }) => {
      const scope = { epoch: epoch(POINTS_EPOCH), wallet };
      const earned = ledger.entriesOf(wallet).map(({ id, category, uWad, day, occurredAt }) => ({
        id,
        ...scope,
        entryType: CATEGORIES[category],
        amountUWad: String(uWad),
        eligibleDay: day,
        occurredAt: toTime(occurredAt),
      }));
      const claimed = privateClaims.completedOf(wallet).map(({ id, amountUWad, completedAt = 0 }) => ({
        id,
        ...scope,
        entryType: 'CLAIM_CONVERTED',
        amountUWad: `-${amountUWad}`,
        eligibleDay: Math.floor(completedAt / DAY_MS),
        occurredAt: toTime(completedAt),
      }));
      const entries = [...claimed.reverse(), ...earned.reverse()];
      entries.sort((left, right) => Date.parse(right.occurredAt) - Date.parse(left.occurredAt));
      return { ...pointsScope(), wallet, ...toPage(entries, cursor) };
    },
  };

  /** Settles the next day: books the earnings, credits the pool or points, and runs the keeper. */
  async function settleDay(): Promise<{ day: number; entries: number }> {
    const wallets = keepsPoints() ? tree.wallets : [];
    const points = new Map(wallets.map((wallet) => [wallet, privateClaims.balanceOf(wallet).available]));
    const entries = ledger.settle(world.now(), undefined, points);
    if (!keepsPoints()) await pool.credit(entries);
    await staking.runKeeper();
    return { day: ledger.lastSettledDay, entries: entries.length };
  }

  return {
    endpoints,
    privateClaims,
    settleDay,
    /** Settles the last `days` days with their original dates. */
    async settlePast(days: number): Promise<void> {
      const today = Math.floor(world.now() / DAY_MS);
      const entries: LedgerEntry[] = [];
      for (let day = today - days; day < today; day++)
        entries.push(...ledger.settle(day * DAY_MS + SETTLEMENT_MS, day));
      await pool.credit(entries);
    },
    publicEndpoints: {
      'GET /public/staking-pools': () => staking.listPools(),
      'GET /public/daily-pool': () => {
        if (plays('no-pool')) throw new Refusal(404, 'NOT_FOUND');
        return pool.describe();
      },
    },
    /** The part of the configuration that says how earnings are paid. */
    describeScope: () => {
      if (keepsPoints()) return { accountingMode: 'PRIVATE_POINTS', pointsEpoch: POINTS_EPOCH, pointDecimals: 18 };
      if (plays('no-pool')) return {};
      const { version, contractAddress, businessEpoch } = pool.describe();
      return { dailyPoolVersion: version, dailyPoolAddress: contractAddress, businessEpoch };
    },
  };
}

export type Earning = ReturnType<typeof createEarning>;

function toItem(category: Category, amount: bigint, time: number) {
  return {
    sourceType: CATEGORIES[category],
    status: 'FINALIZED',
    assetId: 'VORN',
    decimals: vornTokens.vorn.decimals,
    amountRaw: String(amount),
    occurredAt: toTime(time),
  };
}

function describeEntry({ id, category, vorn, occurredAt, basis }: LedgerEntry): VornEarningsLedgerItem {
  const [rateNumerator, rateDenominator] = basis?.rate ?? [];
  const calculation = {
    snapshotSource: 'DAILY_SETTLED',
    basisAsset: 'USDT',
    basisAmountRaw: String(basis?.usdt),
    basisDecimals: vornTokens.usdt.decimals,
    rateNumerator: String(rateNumerator),
    rateDenominator: String(rateDenominator),
    historicalRateNumerator: String(VORN_FOR_USDT[0]),
    historicalRateDenominator: String(VORN_FOR_USDT[1]),
  };
  return { id, ...toItem(category, vorn, occurredAt), ...(basis && { calculation }) };
}
