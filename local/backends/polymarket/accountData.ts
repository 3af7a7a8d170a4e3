/*
 * Answers requests for a wallet's positions, activity, unrealized profit and total value. Holdings
 * and deeds come from the ledger, the event around a market from the venue, and both are converted
 * from millionths to plain numbers on the way out. The handlers compute everything anew per
 * request and store nothing. Filtering and sorting come before paging, so that offsets refer to
 * the filtered list.
 */
import { type Address, getAddress, isAddress } from 'viem';
import { RequestError } from '../../http';
import type { Respond } from '../backend';
import { endpoints, readList } from '../route';
import type { Deed, Holding, Ledger } from './Ledger';
import { DOLLAR } from './Market';
import type { Venue } from './Venue';

/** A position in the account-data service's format. Amounts are in whole dollars and shares. */
export type DataPosition = {
  proxyWallet: Address;
  asset: string;
  conditionId: string;
  eventId: string;
  size: number;
  avgPrice: number;
  initialValue: number;
  currentValue: number;
  /**
   * The profit on the shares still held; `realizedPnl` has that of shares sold or redeemed.
   */
  cashPnl: number;
  percentPnl: number;
  totalBought: number;
  realizedPnl: number;
  curPrice: number;
  /** Whether the market is resolved, won or lost. */
  redeemable: boolean;
  title: string;
  slug: string;
  icon: string;
  eventSlug: string;
  outcome: string;
  outcomeIndex: number;
  oppositeOutcome: string;
  oppositeAsset: string;
  endDate: string;
  negativeRisk: boolean;
};

/** An entry of the activity. `excludeLostRedeems` leaves out redemptions of losing shares, which pay nothing. */
export type DataActivity = {
  proxyWallet: Address;
  /** In seconds. */
  timestamp: number;
  type: 'TRADE' | 'REDEEM';
  /**
   * Empty for redemptions.
   */
  side: 'BUY' | 'SELL' | '';
  conditionId: string;
  asset: string;
  size: number;
  usdcSize: number;
  price: number;
  transactionHash: string;
  outcomeIndex: number;
  outcome: string;
  title: string;
  slug: string;
  icon: string;
  eventSlug: string;
  /**
   * Present where the ledger has worked out a profit, which it does for sales and redemptions but
   * not for purchases.
   */
  netPnlUsd?: number;
};

export type DataProfit = { user: Address; cashUpnl: number; percentUpnl: number };

const SORTS: Record<string, (position: DataPosition) => number> = {
  CURRENT: ({ currentValue }) => currentValue,
  INITIAL: ({ initialValue }) => initialValue,
  TOKENS: ({ size }) => size,
  CASHPNL: ({ cashPnl }) => cashPnl,
  PERCENTPNL: ({ percentPnl }) => percentPnl,
};

/** The account-data service, below /data. */
export function createAccountData(venue: Venue, ledger: Ledger, picturesUrl: string): Respond {
  const list = (user: string | undefined) => {
    // Called for its side effect: it settles series intervals that have ended, so the positions
    // show the right winner and price.
    venue.list();
    return ledger
      .listHoldings(readUser(user))
      .filter(({ shares }) => shares > 0n)
      .map((holding) => describeHolding(holding, venue, picturesUrl));
  };
  return endpoints({
    'GET /positions': ({ query }) => {
      const { market, eventId, redeemable, sortBy = 'TOKENS', sortDirection } = query;
      // An unknown `sortBy` falls back to the number of shares, and a direction other than "ASC"
      // means descending.
      const read = SORTS[sortBy] ?? SORTS.TOKENS!;
      const direction = sortDirection === 'ASC' ? 1 : -1;
      const found = list(query.user)
        .filter((position) => !market || readList(market).includes(position.conditionId))
        .filter((position) => !eventId || readList(eventId).includes(position.eventId))
        .filter((position) => !redeemable || position.redeemable === (redeemable === 'true'))
        .sort((one, other) => direction * (read(one) - read(other)));
      return { body: cut(found, query) };
    },
    'GET /activity': ({ query }) => {
      const deeds = ledger
        .listDeeds(readUser(query.user))
        .filter(({ type, dollars }) => query.excludeLostRedeems !== 'true' || type === 'TRADE' || dollars > 0n);
      // Cuts first, so that just the requested page is described.
      return { body: cut(deeds, query).map((deed) => describeDeed(deed, venue, picturesUrl)) };
    },
    'GET /upnl': ({ query }) => {
      const open = list(query.user).filter(({ redeemable }) => !redeemable);
      if (open.length === 0) return { body: [] };
      const cashUpnl = sum(open.map(({ cashPnl }) => cashPnl));
      const paid = sum(open.map(({ initialValue }) => initialValue));
      // The percentage is weighted by cost, not averaged over positions: profits of 2 and 2
      // dollars on costs of 10 and 30 give 4 / 40 = 10 percent.
      const profit: DataProfit = { user: readUser(query.user), cashUpnl, percentUpnl: (cashUpnl / paid) * 100 };
      return { body: [profit] };
    },
    'GET /value': ({ query }) => {
      // Resolved positions that were not redeemed count too, at one dollar per winning share and
      // zero per losing share.
      return { body: [{ user: readUser(query.user), value: sum(list(query.user).map((one) => one.currentValue)) }] };
    },
  });
}

function readUser(user: string | undefined): Address {
  // Accepts any letter case, and `getAddress` then gives the checksummed form. A missing user
  // becomes an empty string, which fails the check and leads to the 400 answer.
  if (!isAddress(user ?? '', { strict: false }))
    throw new RequestError(400, "required query param 'user' not provided");
  return getAddress(user!);
}

function cut<Entry>(entries: Entry[], { limit = '100', offset = '0' }: Record<string, string>): Entry[] {
  // Query values are strings, hence the conversions. A limit of 2 with an offset of 4 gives the
  // fifth and sixth entries, and an offset past the end gives an empty page.
  return entries.slice(Number(offset), Number(offset) + Number(limit));
}

/**
 * Expects a holding with more than 0 shares. For 10 shares that cost 4 dollars, at a price of
 * 5_000 points, `curPrice` is 0.5, `currentValue` 5, `avgPrice` 0.4, `cashPnl` 1 and `percentPnl`
 * 25.
 */
function describeHolding(holding: Holding, venue: Venue, picturesUrl: string): DataPosition {
  const { market, index, wallet } = holding;
  // The venue never removes markets from its index, so a market that was once found there is found
  // again.
  const { event } = venue.findMarket(market.conditionId)!;
  const [size, initialValue] = [toNumber(holding.shares), toNumber(holding.cost)];
  const curPrice = market.priceOf(index) / DOLLAR;
  const currentValue = size * curPrice;
  return {
    proxyWallet: wallet,
    asset: market.tokenIds[index],
    conditionId: market.conditionId,
    eventId: event.id,
    size,
    avgPrice: initialValue / size,
    initialValue,
    currentValue,
    cashPnl: currentValue - initialValue,
    percentPnl: initialValue > 0 ? (currentValue / initialValue - 1) * 100 : 0,
    totalBought: toNumber(holding.bought),
    realizedPnl: toNumber(holding.realized),
    curPrice,
    redeemable: market.winner !== undefined,
    title: market.seed.question,
    slug: market.seed.slug,
    icon: `${picturesUrl}/${event.id}.png`,
    eventSlug: event.slug,
    outcome: market.outcomes[index],
    outcomeIndex: index,
    oppositeOutcome: market.outcomes[1 - index]!,
    oppositeAsset: market.tokenIds[1 - index]!,
    endDate: new Date(event.endsAt).toISOString().slice(0, 10),
    negativeRisk: market.isNegRisk,
  };
}

function describeDeed(deed: Deed, venue: Venue, picturesUrl: string): DataActivity {
  // Both amounts are in millionths, so the price below needs no conversion: 4_000_000 / 10_000_000
  // is 0.4 dollars a share.
  const { market, index, shares, dollars, type, side } = deed;
  const { event } = venue.findMarket(market.conditionId)!;
  return {
    proxyWallet: deed.wallet,
    timestamp: Math.floor(deed.at / 1000),
    type,
    side: side ?? '',
    conditionId: market.conditionId,
    asset: market.tokenIds[index],
    size: toNumber(shares),
    usdcSize: toNumber(dollars),
    price: type === 'TRADE' ? Number(dollars) / Number(shares) : 0,
    transactionHash: deed.hash,
    outcomeIndex: index,
    outcome: market.outcomes[index],
    title: market.seed.question,
    slug: market.seed.slug,
    icon: `${picturesUrl}/${event.id}.png`,
    eventSlug: event.slug,
    ...(deed.profit !== undefined && { netPnlUsd: toNumber(deed.profit) }),
  };
}

/**
 * Turns 2_500_000n into 2.5. Converting before dividing keeps the fraction, which bigint division
 * would drop.
 */
const toNumber = (amount: bigint) => Number(amount) / 1e6;
const sum = (numbers: number[]) => numbers.reduce((total, one) => total + one, 0);
