import { isSameHex } from '@nembra/primitives';
import type { TransactionPayData } from '@nembra/transaction-pay-controller';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import {
  useAccountNativeBalance,
  useTransactionAccountOverride,
  useTransactionMetadataRequest,
} from '~/screens/Confirmations';
import {
  getBlockedTokensForTransactionType,
  selectIsRelayExecuteEnabled,
  selectNembraPayFiatFlags,
  selectNembraPayTokensFlags,
  selectPayHardwareConfig,
  selectPayQuoteConfig,
} from '~/selectors/featureFlagController/pay';
import { selectIsMoneyAccountUpgraded } from '~/selectors/moneyAccountController';
import type { RootState } from '~/store/types';
import { isHardwareAccount } from '~/util/address';
import { isMoneyWithdrawTx, readWithdrawnPayment } from '~/util/money';
import { getPostQuoteTransactionType, getTransactionType, isTransactionPayWithdraw } from '~/util/pay';
import { isAmountStale } from './isAmountStale';
import {
  useTransactionPayIsMaxAmount,
  useTransactionPayIsPostQuote,
  useTransactionPayRequiredTokens,
  useTransactionPaySourceAmounts,
} from './payData';

/** Whether the user has to spend something to get a token that the transaction needs. */
export function useTransactionPayHasSourceAmount(): boolean {
  const tokens = useTransactionPayRequiredTokens();
  return hasSourceAmount({ tokens, sourceAmounts: useTransactionPaySourceAmounts() });
}

function hasSourceAmount({ tokens = [], sourceAmounts = [] }: Partial<TransactionPayData>): boolean {
  const paidFor = tokens.filter(({ skipIfBalance }) => !skipIfBalance);
  return sourceAmounts.some(({ targetTokenAddress }) =>
    paidFor.some(({ address }) => isSameHex(address, targetTokenAddress)),
  );
}

/** Whether the transaction has no amount yet. */
export function useIsTransactionPayAmountStale(): boolean {
  const tokens = useTransactionPayRequiredTokens();
  const isPostQuote = useTransactionPayIsPostQuote();
  return isAmountStale({ tokens, isPostQuote, isMaxAmount: useTransactionPayIsMaxAmount() });
}

export function useTransactionPayWithdraw(): { isWithdraw: boolean; canSelectWithdrawToken: boolean } {
  const transaction = useTransactionMetadataRequest();
  const isWithdraw = isTransactionPayWithdraw(transaction);
  const type = getPostQuoteTransactionType(transaction);
  const isEnabled = useSelector((state: RootState) => selectPayQuoteConfig(state, type).enabled === true);
  const canExchange = useCanExchangeMoney();
  const canSelectWithdrawToken = isWithdraw && isEnabled && canExchange;
  return useMemo(() => ({ isWithdraw, canSelectWithdrawToken }), [isWithdraw, canSelectWithdrawToken]);
}

/**
 * Whether money from the money account can be exchanged. It passes through the receiving account, which must belong to
 * the user, and must have coins for the fee or a relay. The money account must also be upgraded, so that others can
 * send its calls.
 */
function useCanExchangeMoney(): boolean {
  const transaction = useTransactionMetadataRequest();
  const receiver = useTransactionAccountOverride();
  const payment = transaction && isMoneyWithdrawTx(transaction) ? readWithdrawnPayment(transaction) : undefined;
  const isUpgraded = useSelector((state: RootState) => selectIsMoneyAccountUpgraded(state, transaction?.txParams.from));
  const isOwn = payment !== undefined && isSameHex(payment.recipient, receiver);
  const coins = useAccountNativeBalance(isOwn ? transaction?.chainId : undefined, isOwn ? receiver : undefined);
  const isSentFor = useSelector(selectIsRelayExecuteEnabled) && receiver !== undefined && !isHardwareAccount(receiver);
  return payment === undefined || (isOwn && isUpgraded && (isSentFor || BigInt(coins.balanceWeiInHex) > 0n));
}

/** Whether a hardware account can pay for this transaction with another token. */
export function useIsQXPayHardwareEnabled(): boolean {
  const type = getTransactionType(useTransactionMetadataRequest());
  return useSelector((state: RootState) => selectPayHardwareConfig(state, type).enabled === true);
}

export function useTransactionPayBlockedTokens() {
  const type = useTransactionMetadataRequest()?.type;
  const { blockedTokens } = useSelector(selectNembraPayTokensFlags);
  return useMemo(() => getBlockedTokensForTransactionType(blockedTokens, type), [blockedTokens, type]);
}

export const useQXPayFiatConfig = () => useSelector(selectNembraPayFiatFlags);
