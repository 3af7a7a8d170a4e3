import { findReceivedTokens } from '@nembra/activity-formatting';
import type { TransactionReceipt } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { isKusdToken } from '~/util/assets';

/** The kUSD that a claim has paid out, in its smallest unit. */
export function getClaimPayoutFromReceipt(logs: TransactionReceipt['logs'], sender: string): string | undefined {
  const payouts = findReceivedTokens(logs, sender).filter(({ address }) => isKusdToken(address));
  return payouts.length > 0 ? String(payouts.reduce((sum, { amount }) => sum + amount, 0n)) : undefined;
}

type Claim = {
  claimAmountRaw: string;
  /** The price of the network's native coin, in the user's currency and in US dollars. */
  conversionRate: number | null | undefined;
  usdConversionRate: number | null | undefined;
};

/** The value of a claim in the user's currency, or in US dollars if a rate is missing. */
export function convertKusdClaimAmount({ claimAmountRaw, conversionRate, usdConversionRate }: Claim) {
  const dollars = new BigNumber(claimAmountRaw).shiftedBy(-KUSD_DECIMALS);
  const isConverted = Boolean(conversionRate && usdConversionRate);
  return {
    fiatValue: isConverted ? dollars.times(conversionRate ?? 0).div(usdConversionRate ?? 1) : dollars,
    isConverted,
  };
}
