import { fromTokenMinimalUnit, isSameHex } from '@nembra/primitives';
import type { TransactionMeta } from '@nembra/transaction-controller';
import { takesAnyAmount } from '@nembra/transaction-pay-controller';
import { BigNumber } from 'bignumber.js';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { useDispatch } from 'react-redux';
import { updateConfirmationMetric } from '~/actions/confirmationMetrics';
import { Engine } from '~/core/Engine';
import {
  QX_PAY_AMOUNT_INPUT_PREFILL_PRESENTED_KEY,
  QX_PAY_AMOUNT_INPUT_TYPE_KEY,
  QX_PAY_AMOUNT_INPUT_TYPE_PREFILLED,
} from '~/core/TransactionMetrics';
import {
  ConfirmationContext,
  type ConfirmationParams,
  useConfirmationContext,
  useSelectedGasFeeToken,
  useTransactionMetadataRequest,
  useTransactionPayingAccount,
} from '~/screens/Confirmations';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { isMatchingPayToken } from '~/util/pay';
import { QxPayDebugFloatingButton } from '../developer';
import { useFiatAmount } from '../fiat/useFiatAmount';
import { useFiatFunnelMetrics } from '../fiat/useFiatFunnelMetrics';
import { useFiatPaymentChoice } from '../fiat/useFiatPaymentChoice';
import { usePaySectionMetrics } from '../payWith/sectionMetrics';
import { useTransactionPayOverride, useTransactionPayToken } from '../state/payData';
import { useTransactionPayWithdraw } from '../state/payState';
import { useTransactionPayAutoFiatSubmission } from '../state/useTransactionPayAutoFiatSubmission';
import { useAutomaticTransactionPayToken } from '../tokens/useAutomaticTransactionPayToken';
import { fromDollarUnits, toDollarUnits, toTypedUsd } from './amounts';
import { CustomAmountContext } from './CustomAmountContext';
import { CustomAmountStage } from './CustomAmountStage';
import { findPayArea, type PayArea } from './createPayView';
import { setTransferAmount } from './setTransferAmount';
import { useQXPayNavigation } from './useQXPayNavigation';

/** Holds the amount of a payment. For any other request, it only renders its children. */
export function CustomAmountProvider({ children }: { children: ReactNode }) {
  const area = findPayArea(useConfirmationContext().view);
  const transaction = useTransactionMetadataRequest();
  if (!area || !transaction) return children;
  return (
    <AmountOfTransaction area={area} transaction={transaction}>
      {children}
    </AmountOfTransaction>
  );
}

type Props = { area: PayArea; transaction: TransactionMeta; children: ReactNode };

const useNothing = () => undefined;
const useNever = () => false;

function AmountOfTransaction({ area, transaction, children }: Props) {
  const { id: transactionId } = transaction;
  const confirmation = useConfirmationContext();
  const { isAnswering } = confirmation;
  const { useBalance = useNothing, useBeginsWithAll = useNever, setAmount = setTransferAmount } = area;
  const areaBalance = useBalance();
  const beginsWithAll = useBeginsWithAll(transaction);
  const { payToken } = useTransactionPayToken();
  const feeToken = useSelectedGasFeeToken();
  const dispatch = useDispatch();
  const paymentOverride = useTransactionPayOverride();
  const account = useTransactionPayingAccount();
  const payer = paymentOverride ?? account;
  const { isWithdraw, canSelectWithdrawToken } = useTransactionPayWithdraw();
  const [stage, setStage] = useState(() => area.getInitialStage?.(transaction) ?? CustomAmountStage.AmountInput);
  const [text, setText] = useState(() => area.getInitialUsd?.(transaction) ?? '');
  const [allOf, setAllOf] = useState<string>();
  const [isUpdating, setIsUpdating] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const running = useRef(false);
  const token = area.getToken(transaction);
  // The maximum applies to one balance only, because another may be worth far more.
  const balanceId = isWithdraw ? 'area' : [payer, payToken?.chainId, payToken?.address].join(' ').toLowerCase();
  const isAll = allOf === balanceId;

  useAutomaticTransactionPayToken({
    token,
    amountUsd: Number(text) || area.minimumUsd || 0,
    hasAmount: text !== '',
    isSettled: isAll || stage === CustomAmountStage.Review,
  });
  useTransactionPayAutoFiatSubmission();
  usePaySectionMetrics();
  useFiatAmount(stage === CustomAmountStage.Review ? text : undefined);
  useFiatFunnelMetrics();
  // A payment that opens with a fixed amount has no screen for changing it.
  const isSettled = useParams<ConfirmationParams>().params?.forceBottomSheet;
  useQXPayNavigation(stage, setStage, isAnswering || isSettled || area.isAmountFixed);
  useEffect(() => {
    if (canSelectWithdrawToken) configure({ transactionId, isPostQuote: true });
  }, [canSelectWithdrawToken, transactionId]);

  const { paysWithMoney } = useFiatPaymentChoice();
  // If the sender pays with the required token itself, nothing is exchanged, and the exact balance can be sent.
  const isOwnToken = !paysWithMoney && isMatchingPayToken(payToken, token) && payer === transaction.txParams.from;
  // An account without coins pays the network fee from the same balance. The relay may ask a little more in the end.
  const feeUnits =
    feeToken && isOwnToken && isSameHex(feeToken.tokenAddress, token.address)
      ? (BigInt(feeToken.amount) * 5n) / 4n
      : 0n;
  const ownUnits = isOwnToken && payToken ? BigInt(payToken.balanceRaw) - feeUnits : undefined;
  const exactUnits = isWithdraw ? areaBalance : ownUnits;
  const feeUsd = fromTokenMinimalUnit(feeUnits, token.decimals);
  const balanceUsd = isWithdraw
    ? areaBalance === undefined
      ? undefined
      : fromDollarUnits(areaBalance, token.decimals)
    : paysWithMoney
      ? undefined
      : payToken && toTypedUsd(BigNumber.max(0, new BigNumber(payToken.balanceUsd).minus(feeUsd)));

  // These maximums send the present balance, less a fee from it, so the displayed amount must follow both.
  const isOpen = stage === CustomAmountStage.AmountInput && !isUpdating;
  if ((isWithdraw || isOwnToken) && isAll && isOpen && balanceUsd !== undefined && text !== balanceUsd)
    setText(balanceUsd);

  const isUntouched = useRef(true);
  const prefilled = beginsWithAll && isUntouched.current && Number(balanceUsd) > 0 ? balanceUsd : undefined;
  useEffect(() => {
    if (!prefilled) return;
    isUntouched.current = false;
    setText(prefilled);
    setAllOf(balanceId);
    const properties = {
      [QX_PAY_AMOUNT_INPUT_TYPE_KEY]: QX_PAY_AMOUNT_INPUT_TYPE_PREFILLED,
      [QX_PAY_AMOUNT_INPUT_PREFILL_PRESENTED_KEY]: true,
    };
    dispatch(updateConfirmationMetric({ id: transactionId, params: { properties } }));
  }, [prefilled, balanceId, dispatch, transactionId]);

  async function submit() {
    // A second press must not write the amount again while the first write is running.
    if (running.current) return;
    running.current = true;
    setIsUpdating(true);
    setHasFailed(false);
    try {
      configure({ transactionId, isMaxAmount: isAll && (isWithdraw || (!isOwnToken && takesAnyAmount(transaction))) });
      const typedUnits = toDollarUnits(text, token.decimals);
      // The displayed balance of a withdrawal can exceed the exact one by a trifle.
      const takesAll = exactUnits && (isAll || (isWithdraw && typedUnits > exactUnits));
      await setAmount(transaction, takesAll ? exactUnits : typedUnits);
      setStage(CustomAmountStage.Review);
    } catch (error) {
      AppLogger.log('The amount of a payment could not be set', error);
      setHasFailed(true);
    } finally {
      running.current = false;
      setIsUpdating(false);
    }
  }

  return (
    <CustomAmountContext
      value={{
        area,
        token,
        stage,
        setStage,
        text,
        type: (typed) => {
          isUntouched.current = false;
          setText(typed);
          setAllOf(undefined);
          setHasFailed(false);
        },
        takePercent:
          balanceUsd === undefined
            ? undefined
            : (percent) => {
                setText(toTypedUsd((Number(balanceUsd) * percent) / 100));
                setAllOf(percent === 100 ? balanceId : undefined);
                setHasFailed(false);
              },
        balanceUsd,
        isUpdating,
        hasFailed,
        submit,
      }}
    >
      <ConfirmationContext value={{ ...confirmation, isAmountOpen: stage === CustomAmountStage.AmountInput }}>
        {children}
      </ConfirmationContext>
      <QxPayDebugFloatingButton />
    </CustomAmountContext>
  );
}

const configure = (config: Parameters<typeof Engine.context.TransactionPayController.updateTransactionConfig>[0]) =>
  Engine.context.TransactionPayController.updateTransactionConfig(config);
