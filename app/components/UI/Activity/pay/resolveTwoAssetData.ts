import type { ActivityItem, ActivityTokenAmount } from '@nembra/activity-formatting';
import type { NembraPay } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';

/** A token that left or arrived, with what it was worth in dollars. */
export type HeroAsset = { token?: ActivityTokenAmount; dollars: BigNumber };

/**
 * What left and what arrived, where one token was paid and another came. Nothing where that is not so, or where it is not
 * known in dollars.
 */
export function resolveTwoAssetData(
  { data, status, type }: ActivityItem,
  pay: NembraPay | undefined,
  payToken: ActivityTokenAmount | undefined,
): { sent: HeroAsset; received: HeroAsset } | undefined {
  const own = data.token;
  const isSame = payToken?.assetId !== undefined && payToken.assetId.toLowerCase() === own?.assetId?.toLowerCase();
  if (!pay || !own || isSame || !(payToken ?? pay.fiat?.orderId) || status === 'failed' || status === 'cancelled') {
    return undefined;
  }
  const [sent, received] = [resolveSentFiat(pay), readDollars(pay.targetFiat)];
  if (!sent || !received) return undefined;
  // What leaves a place of the wallet's own is its money, and what pays it out is the other token.
  return pay.isPostQuote && /Withdraw/.test(type)
    ? { sent: { token: own, dollars: sent }, received: { token: payToken, dollars: received } }
    : { sent: { token: payToken, dollars: sent }, received: { token: own, dollars: received } };
}

/** With all that it has cost. */
export function resolveSentFiat({
  bridgeFeeFiat,
  isPostQuote,
  networkFeeFiat,
  targetFiat,
  totalFiat,
}: NembraPay): BigNumber | undefined {
  const target = readDollars(targetFiat);
  if (!isPostQuote || !target) return readDollars(totalFiat);
  return target.plus(readDollars(bridgeFeeFiat) ?? 0).plus(readDollars(networkFeeFiat) ?? 0);
}

/** Nothing is written as "0". */
function readDollars(text: string | undefined): BigNumber | undefined {
  const dollars = new BigNumber(text || 0);
  return dollars.gt(0) ? dollars : undefined;
}
