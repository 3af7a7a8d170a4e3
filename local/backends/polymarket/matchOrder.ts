import { DOLLAR, type Market } from './Market';

const UNIT = 1_000_000n;
const POINTS = BigInt(DOLLAR);

export type Side = 'BUY' | 'SELL';

/** Amounts are in millionths: dollars given for shares, or the other way round. */
export type Wish = { side: Side; makerAmount: bigint; takerAmount: bigint };
export type Fill = { making: bigint; taking: bigint; fee: bigint };

/** What the offers give for an order at its price or better; it may be less than was wished. */
export function matchOrder({ market, index, wish }: { market: Market; index: 0 | 1; wish: Wish }): Fill {
  const { side, makerAmount, takerAmount } = wish;
  const fill = { making: 0n, taking: 0n, fee: 0n };
  let feeDollars = 0;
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
    const { fee } = market.seed;
    const dollars = offer.price / DOLLAR;
    if (fee) feeDollars += (Number(shares) / 1e6) * fee.rate * (dollars * (1 - dollars)) ** fee.exponent;
  }
  // In hundredths of a thousandth of a dollar, for the trader.
  fill.fee = BigInt(Math.floor(feeDollars * 1e5 + 1e-6)) * 10n;
  return fill;
}

const smaller = (one: bigint, other: bigint) => (one < other ? one : other);
