import { getBuyPaymentInCents, type OrderPreview } from '@nembra/predict-controller';
import { useEffect, useEffectEvent } from 'react';
import { setTransferAmount, useTransactionPayToken } from '~/components/UI/TransactionPay';
import { EngineService } from '~/core/EngineService';
import { useTransactionMetadataRequest } from '~/screens/Confirmations';
import { AppLogger } from '~/util/logger';
import { isMatchingPayToken } from '~/util/pay';
import { readTransferUnits, toUnits } from './transferUnits';
import { usePredictPaymentToken } from './usePredictPaymentToken';

type Props = {
  /** The stake in dollars, as typed. */
  currentValue: number;
  preview: OrderPreview | undefined;
  /** While true, no quotes for the payment are requested. */
  shouldDeferRelaySetup: boolean;
};

/** Keeps the token and the amount of the prepared payment in sync with the sheet. Renders nothing. */
export function PredictPayWithAnyTokenInfo({ currentValue, preview, shouldDeferRelaySetup }: Props) {
  const transaction = useTransactionMetadataRequest();
  const { selectedPaymentToken } = usePredictPaymentToken();
  const { payToken, setPayToken } = useTransactionPayToken();
  const { address, chainId } = selectedPaymentToken ?? {};
  const isKnown = Boolean(transaction && address && chainId);
  const isAligned = isMatchingPayToken(payToken, { address, chainId } as never);

  useEffect(() => {
    if (!isKnown || isAligned || !address || !chainId) return;
    setPayToken({ address, chainId });
    EngineService.flushState();
  }, [isKnown, isAligned, address, chainId, setPayToken]);

  const cents = preview && preview.maxAmountSpent === currentValue ? getBuyPaymentInCents(preview) : undefined;
  const units = cents === undefined || shouldDeferRelaySetup ? undefined : toUnits(cents);
  const isWritten = transaction !== undefined && readTransferUnits(transaction) === units;
  const write = useEffectEvent((amount: bigint) => {
    if (!transaction) return;
    setTransferAmount(transaction, amount).catch((error) =>
      AppLogger.log('The amount of a payment for a bet could not be set', error),
    );
  });
  const isDue = isKnown && isAligned && !isWritten;
  useEffect(() => {
    if (isDue && units !== undefined) write(units);
  }, [isDue, units]);
  return null;
}
