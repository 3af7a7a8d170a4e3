import { useCallback, useEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { Engine } from '~/core/Engine';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { selectStablecoins } from '~/selectors/featureFlagController/pay';
import { selectLastUsedPaymentMethod } from '~/selectors/transactionController';
import type { RootState } from '~/store/types';
import { createProjectLogger } from '~/util/logger';
import { isMatchingPayToken, type PayTokenReference } from '~/util/pay';
import { useIsFiatPaymentAvailable } from '../fiat/availability';
import { useFiatPaymentChoice } from '../fiat/useFiatPaymentChoice';
import { useIsMoneyAccountFlagDefault, useMoneyAccountPayment } from '../moneyAccount/useMoneyAccountPayment';
import { useTransactionPayFiatPayment, useTransactionPayOverride, useTransactionPayToken } from '../state/payData';
import { useTransactionPayWithdraw } from '../state/payState';
import { getBestToken } from './getBestToken';
import { useCanPayFee } from './useCanPayFee';
import { usePayTokensStatus } from './usePayTokensStatus';
import { useTransactionPayAvailableTokens } from './useTransactionPayAvailableTokens';

const log = createProjectLogger('transaction-pay');

type Wanted = {
  /** The token that the transaction needs or delivers. */
  token: PayTokenReference;
  amountUsd: number;
  /** The user has typed an amount, and may be looking at the token. */
  hasAmount: boolean;
  /** The user has already seen the token with its cost, so it stays as long as there is any balance of it. */
  isSettled: boolean;
};

/** Selects the paying token until the user chooses one. A withdrawal is received in its own token by default. */
export function useAutomaticTransactionPayToken({ token, amountUsd, hasAmount, isSettled }: Wanted): void {
  const { id, type } = useTransactionMetadataRequest() ?? {};
  const { payToken, setPayToken } = useTransactionPayToken();
  const { availableTokens, hasTokens } = useTransactionPayAvailableTokens();
  const { isWithdraw } = useTransactionPayWithdraw();
  const lastUsedToken = useSelector((state: RootState) => selectLastUsedPaymentMethod(state, type, id));
  const stablecoins = useSelector(selectStablecoins);
  const paysWithMoney = useTransactionPayFiatPayment()?.selectedPaymentMethodId !== undefined;
  const { methods, chooseMethod } = useFiatPaymentChoice();
  const canPayWithMoney = useIsFiatPaymentAvailable();
  const ownChoice = useRef<PayTokenReference>(undefined);
  const hasUserChosen = useRef(false);
  const isMoneyOwnChoice = useRef(false);

  const canPayFee = useCanPayFee(token);
  const best = isWithdraw
    ? token
    : getBestToken({ tokens: availableTokens, requiredToken: token, lastUsedToken, stablecoins, amountUsd, canPayFee });
  const isForeign = payToken !== undefined && !isMatchingPayToken(ownChoice.current, payToken);
  const hasOverride = useTransactionPayOverride() !== undefined;
  const isUsersChoice = paysWithMoney || hasOverride || isForeign || hasUserChosen.current;
  const balanceUsd = Number(payToken?.balanceUsd ?? 0);
  const canStay = hasAmount && balanceUsd > 0 && (isSettled || balanceUsd >= amountUsd);
  const next = isUsersChoice || canStay || isMatchingPayToken(payToken, best ?? {}) ? undefined : best;

  /**
   * Checks the controller for a choice made by the code that started the payment, because the store is updated a frame
   * later.
   */
  const isChosenElsewhere = useCallback(() => {
    const { paymentToken, paymentOverride } =
      Engine.context.TransactionPayController.state.transactionData[id ?? ''] ?? {};
    return Boolean(paymentOverride || (paymentToken && !isMatchingPayToken(ownChoice.current, paymentToken)));
  }, [id]);

  // A card is selected automatically only if no token can pay, and is replaced if one arrives later.
  const hasNone = usePayTokensStatus() === 'read' && !hasTokens;
  const fallbackId = isWithdraw || isUsersChoice || !hasNone || !canPayWithMoney ? undefined : methods[0]?.id;
  const givesWay = paysWithMoney && hasTokens && !hasAmount;
  useEffect(() => {
    if (fallbackId) {
      if (isChosenElsewhere()) return;
      isMoneyOwnChoice.current = true;
      chooseMethod(fallbackId);
    } else if (givesWay && isMoneyOwnChoice.current) {
      isMoneyOwnChoice.current = false;
      chooseMethod(undefined);
    }
  }, [fallbackId, givesWay, chooseMethod, isChosenElsewhere]);

  // If feature flags say so, the money account is selected before any token. Its balance is read a moment later.
  const isMoneyAccountDefault = useIsMoneyAccountFlagDefault();
  const { isOffered, choose } = useMoneyAccountPayment();
  const hasTakenDefault = useRef(false);
  const takesDefault = isMoneyAccountDefault && isOffered && !isUsersChoice && !hasAmount;
  useEffect(() => {
    if (!takesDefault || hasTakenDefault.current) return;
    hasTakenDefault.current = true;
    choose();
  }, [takesDefault, choose]);

  const { address, chainId } = payToken ?? {};
  useEffect(() => {
    // The choice remains the user's even if they return to the token that was selected automatically.
    if (address && !isMatchingPayToken(ownChoice.current, { address, chainId })) hasUserChosen.current = true;
  }, [address, chainId]);

  useEffect(() => {
    if (!next || !id || isChosenElsewhere()) return;
    ownChoice.current = next;
    try {
      setPayToken(next);
    } catch (error) {
      log('The pay token could not be chosen', error);
    }
  }, [id, next, setPayToken, isChosenElsewhere]);
}
