import type { ActivityItem, ActivityTokenAmount } from '@nembra/activity-formatting';
import type { NembraPay } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';

/** A token that was sent or received, with its value in dollars. */
export type HeroAsset = { token?: ActivityTokenAmount; dollars: BigNumber };

/**
 * The sent and the received asset, if one token was paid and another one received. Undefined otherwise, or if the
 * dollar values are not known.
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
  // A withdrawal sends the balance's own token, and pays out the other one.
  return pay.isPostQuote && /Withdraw/.test(type)
    ? { sent: { token: own, dollars: sent }, received: { token: payToken, dollars: received } }
    : { sent: { token: payToken, dollars: sent }, received: { token: own, dollars: received } };
}

/** The dollar value sent, including all fees. */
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

/** The service writes "0" for an unknown value. */
function readDollars(text: string | undefined): BigNumber | undefined {
  const dollars = new BigNumber(text || 0);
  return dollars.gt(0) ? dollars : undefined;
}
