/*
 * Turns event logs from Polygon blocks into a list of deeds, and folds those deeds into holdings
 * per wallet and outcome. Each receipt is read in a fixed order: order fills, then plain
 * transfers, then redemptions, because the later steps look at the holdings that the earlier ones
 * left. Whatever is read passes through `note`, which keeps the deed list and the running holdings
 * in step. Readers get either the running holdings or, with a lag, holdings replayed from the
 * older deeds.
 */
import { type Address, getAddress, type Hex, isAddressEqual, parseEventLogs, zeroAddress } from 'viem';
import { POLYGON, polymarketContracts } from '../../chain/polymarketContracts';
import type { Surroundings } from '../backend';
import { exchangeAbi, negRiskAdapterAbi, outcomeTokensAbi } from './abis';
import type { Market } from './Market';
import type { Venue } from './Venue';

/** Amounts are in millionths of a share or of a dollar. */
export type Holding = {
  wallet: Address;
  market: Market;
  index: 0 | 1;
  shares: bigint;
  /**
   * What the shares still held have cost; sales take their part out.
   */
  cost: bigint;
  /**
   * The sum of all purchases, which sales do not reduce.
   */
  bought: bigint;
  realized: bigint;
};

export type Deed = {
  at: number;
  wallet: Address;
  type: 'TRADE' | 'REDEEM';
  /** A transfer of shares between wallets, which lists of activity leave out. */
  isMove?: true;
  side?: 'BUY' | 'SELL';
  market: Market;
  index: 0 | 1;
  shares: bigint;
  dollars: bigint;
  profit?: bigint;
  hash: Hex;
};

const { exchange, negRiskExchange, negRiskAdapter, outcomeTokens } = polymarketContracts;

/** Holdings and activity of all wallets, read from the chain's blocks. */
export class Ledger {
  readonly #holdings = new Map<string, Holding>();
  readonly #deeds: Deed[] = [];
  /** Delays the answers: activity that is younger than this is left out. */
  lagMs = 0;

  constructor(
    private readonly world: Surroundings,
    private readonly venue: Venue,
  ) {
    world.followBlocks(({ chainId, receipts, block }) => {
      if (chainId !== POLYGON) return;
      // Block timestamps are in seconds, while the world's clock and `lagMs` are in milliseconds.
      const at = Number(block.timestamp) * 1000;
      for (const { logs, transactionHash: hash, status } of receipts) {
        if (status === 'success') this.#read(logs, { hash, at });
      }
    });
  }

  listHoldings(wallet: Address): Holding[] {
    // Without a lag these are the ledger's own objects, which later deeds change in place. With a
    // lag the holdings are built afresh below.
    if (this.lagMs === 0) return [...this.#holdings.values()].filter((one) => isAddressEqual(one.wallet, wallet));
    const then = new Map<string, Holding>();
    for (const deed of this.#deedsOf(wallet)) apply(then, deed);
    return [...then.values()];
  }

  /** A wallet's activity, the newest first. */
  listDeeds(wallet: Address): Deed[] {
    return this.#deedsOf(wallet)
      .filter(({ isMove }) => !isMove)
      .reverse();
  }

  note(deed: Deed): void {
    // The order of this list matters: a replay takes the average cost at the moment of each sale.
    this.#deeds.push(deed);
    apply(this.#holdings, deed);
  }

  #deedsOf(wallet: Address): Deed[] {
    const latest = this.world.now() - this.lagMs;
    return this.#deeds.filter((deed) => isAddressEqual(deed.wallet, wallet) && (this.lagMs === 0 || deed.at <= latest));
  }

  #read(logs: Parameters<typeof parseEventLogs>[0]['logs'], { hash, at }: { hash: Hex; at: number }): void {
    for (const { address, args } of parseEventLogs({ abi: exchangeAbi, eventName: 'OrderFilled', logs })) {
      const found = this.venue.findMarket(String(args.tokenId));
      if (!found || ![exchange, negRiskExchange].some((place) => isAddressEqual(place, address))) continue;
      // The maker gives `making` and receives `taking`, so which of them counts shares depends on
      // the side. A buy with making 4_000_000 and taking 10_000_000 is 10 shares for 4 dollars.
      const isBuy = args.side === 0;
      this.note({
        at,
        hash,
        type: 'TRADE',
        side: isBuy ? 'BUY' : 'SELL',
        wallet: getAddress(args.maker),
        market: found.market,
        index: found.market.tokenIds[0] === String(args.tokenId) ? 0 : 1,
        shares: isBuy ? args.taking : args.making,
        dollars: isBuy ? args.making : args.taking,
      });
    }
    for (const { address, args } of parseEventLogs({ abi: outcomeTokensAbi, eventName: 'TransferSingle', logs })) {
      // Skip transfers by other operators: they belong to a trade or a redemption.
      if (!isAddressEqual(address, outcomeTokens) || !isAddressEqual(args.operator, args.from)) continue;
      if (isAddressEqual(args.to, zeroAddress)) continue;
      const market = this.venue.findMarket(String(args.id))?.market;
      if (!market) continue;
      const index = market.tokenIds[0] === String(args.id) ? 0 : 1;
      const from = getAddress(args.from);
      // A sender without an entry has no cost to take the shares from, so neither side of the move
      // is noted.
      if (!this.#holdings.has(keyOf({ wallet: from, market, index }))) continue;
      // With 0 dollars the sender realizes a loss of the moved shares' cost, and the receiver
      // holds them at no cost. `isMove` hides both deeds from `listDeeds`, but a replay of
      // holdings still includes them.
      const move = { at, hash, type: 'TRADE', isMove: true, market, index, shares: args.amount, dollars: 0n } as const;
      this.note({ ...move, side: 'SELL', wallet: from });
      this.note({ ...move, side: 'BUY', wallet: getAddress(args.to) });
    }
    const plain = parseEventLogs({ abi: outcomeTokensAbi, eventName: 'PayoutRedemption', logs });
    const negRisk = parseEventLogs({ abi: negRiskAdapterAbi, eventName: 'PayoutRedemption', logs });
    // viem decodes addresses in checksummed form, so the plain comparison with `negRiskAdapter`
    // relies on that constant being checksummed too.
    const redemptions = [
      // Skip redemptions by the adapter: it logs them again for the wallet that asked.
      ...plain.filter((log) => isAddressEqual(log.address, outcomeTokens) && log.args.redeemer !== negRiskAdapter),
      ...negRisk.filter((log) => isAddressEqual(log.address, negRiskAdapter)),
    ];
    for (const { args } of redemptions) {
      const market = this.venue.findMarket(args.conditionId)?.market;
      if (!market) continue;
      const wallet = getAddress(args.redeemer);
      for (const index of [0, 1] as const) {
        const held = this.#holdings.get(keyOf({ wallet, market, index }));
        // Skip calls with the wrong collateral, which redeem nothing.
        if (!held || held.shares === 0n || (market.winner === index && args.payout === 0n)) continue;
        // The dollars follow from the venue's winner and the shares held, not from the logged
        // payout: one dollar for a winning share, nothing for a losing one. The winner must
        // therefore be set before the block is read.
        const dollars = market.winner === index ? held.shares : 0n;
        this.note({ at, hash, type: 'REDEEM', wallet, market, index, shares: held.shares, dollars });
      }
    }
  }
}

/**
 * Changes the holding by average cost. After buying 10 shares for 4 dollars, selling 5 for 3
 * dollars takes out a cost of 4 x 5 / 10 = 2, which leaves 5 shares at a cost of 2 and realizes a
 * profit of 1.
 */
function apply(holdings: Map<string, Holding>, deed: Deed): void {
  const { wallet, market, index, shares, dollars } = deed;
  const key = keyOf(deed);
  const held = holdings.get(key) ?? { wallet, market, index, shares: 0n, cost: 0n, bought: 0n, realized: 0n };
  holdings.set(key, held);
  if (deed.side === 'BUY') {
    held.shares += shares;
    held.cost += dollars;
    held.bought += dollars;
    return;
  }
  // Division of a bigint by zero throws, hence the check. The division drops fractions, and what
  // it drops stays in the cost of the remaining shares.
  const cost = held.shares === 0n ? 0n : (held.cost * shares) / held.shares;
  held.shares -= shares;
  held.cost -= cost;
  held.realized += dollars - cost;
  // Written onto the deed itself, so the activity can show it; a replay writes it again.
  deed.profit = dollars - cost;
}

const keyOf = ({ wallet, market, index }: Pick<Holding, 'wallet' | 'market' | 'index'>) =>
  `${wallet.toLowerCase()}-${market.tokenIds[index]}`;
