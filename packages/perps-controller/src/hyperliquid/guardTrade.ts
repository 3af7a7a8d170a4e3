import { correctedNow, withTimeLimit } from '@nembra/controller-host';
import type { ExchangeClient } from '@nktkas/hyperliquid';
import { PERPS_ERROR_CODES } from '../constants/errorCodes';
import type { PerpsAsked } from '../types/records';
import { perpsError } from '../utils/errors';
import { parseAssetName } from './adapters';
import { isOwnOrder } from './clientOrderIds';
import { ofDex } from './HyperLiquidMarkets';
import type { Trader } from './HyperLiquidSession';
import { isNonceUsed } from './sendOnce';

/** After the warning, the user may trade in the market for this long without another one. */
const TOLD_FOR_MS = 60_000;
/** A trade must not wait long: the price moves. */
const LOOK_LIMIT_MS = 1_500;
const MOST_ORDERS = 10;

/** When the user was last warned, by account and market. */
const toldAt = new Map<string, number>();

/**
 * Fails once if another phone has placed an order in the market since the user opened the form: the user may have meant
 * the same one. The returned trader sends the confirmed order so that the exchange refuses it if another phone trades in
 * the market at the same moment.
 */
export async function guardTrade(trader: Trader, { symbol, askedAt }: PerpsAsked & { symbol: string }) {
  const market = `${trader.network}|${trader.user}|${symbol}`;
  const lastTold = toldAt.get(market) ?? 0;
  if (askedAt === undefined || Math.abs(correctedNow() - lastTold) < TOLD_FOR_MS) return trader;
  const warn = () => {
    toldAt.set(market, correctedNow());
    return perpsError(PERPS_ERROR_CODES.TRADED_ELSEWHERE);
  };
  const looked = hasOrderOfOthers(trader, symbol, Math.max(askedAt, lastTold)).catch(() => false);
  if (await withTimeLimit(looked, LOOK_LIMIT_MS, () => false)) throw warn();

  let once: ExchangeClient | undefined = trader.openOnce(symbol);
  const sendConfirmed: Trader['sendConfirmed'] = async (send) => {
    const client = once;
    // A chase sends more orders later, which need no confirmation.
    once = undefined;
    if (!client) return trader.sendConfirmed(send);
    try {
      return await send(client);
    } catch (error) {
      throw isNonceUsed(error) ? warn() : error;
    }
  };
  return { ...trader, sendConfirmed };
}

/** Orders without a client id were not placed by this app, or are parts of a running TWAP order or a liquidation. */
async function hasOrderOfOthers({ info, user }: Trader, symbol: string, since: number): Promise<boolean> {
  const isOfOthers = ({ coin, cloid }: { coin: string; cloid?: string | null }) =>
    coin === symbol && Boolean(cloid) && !isOwnOrder(cloid);
  const [open, fills] = await Promise.all([
    info.frontendOpenOrders({ user, ...ofDex(parseAssetName(symbol).dex) }),
    info.userFillsByTime({ user, startTime: since }),
  ]);
  if (open.some((order) => isOfOthers(order) && order.timestamp >= since)) return true;
  // An order that was placed earlier, such as a stop loss, may have been filled since.
  const filled = [...new Set(fills.filter(isOfOthers).map(({ oid }) => oid))].slice(-MOST_ORDERS);
  const answers = await Promise.all(filled.map((oid) => info.orderStatus({ user, oid })));
  return answers.some((answer) => answer.status === 'order' && answer.order.order.timestamp >= since);
}
