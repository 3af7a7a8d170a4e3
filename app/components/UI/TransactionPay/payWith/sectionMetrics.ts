import { TransactionType } from '@nembra/transaction-controller';
import { PERPS_DEPOSIT_TYPES } from '@nembra/transaction-pay-controller';
import { useEffect, useState } from 'react';
import { useDispatch } from 'react-redux';
import { updateConfirmationMetric } from '~/actions/confirmationMetrics';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { isTransactionPayWithdraw, resolveTransactionType } from '~/util/pay';
import { MONEY_ACCOUNT_SECTION, useIsMoneyAccountChosen } from '../moneyAccount/useMoneyAccountPayment';
import { useIsTransactionPayLoading, useTransactionPayFiatPayment, useTransactionPayToken } from '../state/payData';

type Section = string | null | undefined;
type SectionTracking = { presented: string | null; selected: Section; switchCount: number };

const NOTHING_SEEN = { presented: null as string | null, last: null as string | null, switchCount: 0 };

/** Tracks which section was selected at first, which one is now, and how often that has changed. */
export function useSectionTracking(selected: Section, isReady: boolean): SectionTracking {
  const [seen, setSeen] = useState(NOTHING_SEEN);
  const now = selected || null;
  const next = !isReady || now === seen.last ? seen : countChange(seen, now);
  if (next !== seen) setSeen(next);
  return { presented: next.presented, selected, switchCount: next.switchCount };
}

function countChange({ presented, last, switchCount }: typeof NOTHING_SEEN, now: string | null) {
  return { presented: presented ?? now, last: now, switchCount: last === null ? switchCount : switchCount + 1 };
}

const RECIPIENTS: readonly (readonly [readonly TransactionType[], string])[] = [
  [PERPS_DEPOSIT_TYPES, 'perps'],
  [[TransactionType.predictDeposit, TransactionType.predictDepositAndOrder], 'predict'],
  [[TransactionType.moneyAccountDeposit], MONEY_ACCOUNT_SECTION],
];

/** Tracks the same for the destination, which the user can only choose for a withdrawal. */
export function usePaySectionRecipientMetrics(sectionId: Section, isReady: boolean): SectionTracking {
  const transaction = useTransactionMetadataRequest();
  const recipient = isTransactionPayWithdraw(transaction)
    ? undefined
    : RECIPIENTS.find(([types]) => resolveTransactionType(transaction, types));
  return useSectionTracking(recipient?.[1] ?? sectionId, isReady);
}

/** Adds the user's choice of source and destination to the transaction's analytics. */
export function usePaySectionMetrics(): void {
  const dispatch = useDispatch();
  const id = useTransactionMetadataRequest()?.id;
  const { payToken } = useTransactionPayToken();
  const paysWithMoney = useTransactionPayFiatPayment()?.selectedPaymentMethodId !== undefined;
  const isFromSavings = useIsMoneyAccountChosen();
  const sectionId = paysWithMoney ? 'fiat' : isFromSavings ? MONEY_ACCOUNT_SECTION : payToken && 'crypto';
  const isReady = !useIsTransactionPayLoading() && sectionId !== undefined;
  const { presented, selected, switchCount } = useSectionTracking(sectionId, isReady);
  const { selected: recipient } = usePaySectionRecipientMetrics(sectionId, isReady);

  useEffect(() => {
    if (!id || !presented) return;
    const properties = {
      qx_pay_section_presented: presented,
      qx_pay_section_selected: selected,
      qx_pay_section_switch_count: switchCount,
      qx_pay_section_recipient: recipient,
    };
    dispatch(updateConfirmationMetric({ id, params: { properties } }));
  }, [dispatch, id, presented, recipient, selected, switchCount]);
}
