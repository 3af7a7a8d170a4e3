import type { TransactionMeta } from '@nembra/transaction-controller';
import { BigNumber } from 'bignumber.js';
import type { CustomAmountStage } from '~/components/UI/TransactionPay';
import { KUSD_DECIMALS } from '~/constants/kusd';
import { decodeTransferData } from '~/util/transactions';

/** One kUSD counts as one dollar. */
export const toKusdUnits = (usd: BigNumber.Value): bigint =>
  BigInt(new BigNumber(usd || 0).shiftedBy(KUSD_DECIMALS).toFixed(0, BigNumber.ROUND_DOWN));

/** The requested amount of kUSD, in dollars. */
export function readConversionUsd({ txParams }: Pick<TransactionMeta, 'txParams'>): BigNumber {
  const [, amount = '0'] = decodeTransferData('transfer', txParams.data ?? '') ?? [];
  return new BigNumber(amount, 10).shiftedBy(-KUSD_DECIMALS);
}

type Draft = { text: string; stage: CustomAmountStage };

// The typed amount is not part of the transaction yet. It is kept here to survive when another transaction replaces
// this one.
let draft: (Draft & { transactionId: string }) | undefined;

export function keepConversionDraft(transactionId: string, { text, stage }: Draft): void {
  draft = { transactionId, text, stage };
}

export const findConversionDraft = (transactionId: string): Draft | undefined =>
  draft?.transactionId === transactionId ? draft : undefined;
