import { DOLLAR, type Market } from './Market';

const UNIT = 1_000_000n;
const POINTS = BigInt(DOLLAR);

export type Side = 'BUY' | 'SELL';

/** An order's amounts, in millionths: the maker pays dollars for shares, or shares for dollars. */
export type Wish = { side: Side; makerAmount: bigint; takerAmount: bigint };
export type Fill = { making: bigint; taking: bigint; fee: bigint };

/** Matches an order with the offers at its price or better. The fill can be partial. */
export function matchOrder({ market, index, wish }: { market: Market; index: 0 | 1; wish: Wish }): Fill {
  const { side, makerAmount, takerAmount } = wish;
  const fill = { making: 0n, taking: 0n, fee: 0n };
  for (const offer of market.offers(index, side === 'BUY' ? 'asks' : 'bids')) {
    const left = makerAmount - fill.making;
    const price = BigInt(offer.price);
    const offered = BigInt(Math.round(offer.shares * Number(UNIT)));
    const isTooDear =
      side === 'BUY' ? price * takerAmount > makerAmount * POINTS : price * makerAmount < takerAmount * POINTS;
    if (left === 0n || isTooDear) break;

    const isBuy = side === 'BUY';
    const cost = (offered * price) / POINTS;
    const making = isBuy ? smaller(left, cost) : smaller(left, offered);
    const shares = isBuy ? (making === cost ? offered : (making * POINTS) / price) : making;
    fill.making += making;
    fill.taking += isBuy ? shares : (making * price) / POINTS;
  }
  return { ...fill, fee: feeOf({ market, side, ...fill }) };
}

/** The fee at the fill's average price, rounded down to five decimals of a dollar. */
function feeOf({ market, side, making, taking }: Omit<Fill, 'fee'> & { market: Market; side: Side }): bigint {
  const { fee } = market.seed;
  const [dollars, shares] = side === 'BUY' ? [Number(making), Number(taking)] : [Number(taking), Number(making)];
  if (!fee || shares === 0) return 0n;
  const price = dollars / shares;
  const amount = (shares / 1e6) * fee.rate * (price * (1 - price)) ** fee.exponent;
  return BigInt(Math.floor(amount * 1e5 + 1e-6)) * 10n;
}

const smaller = (one: bigint, other: bigint) => (one < other ? one : other);
