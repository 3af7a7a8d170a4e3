import type { TransakPaymentDetails } from '@nembra/ramps-controller';
import { useEffect, useEffectEvent, useState } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { strings } from '~/locales/i18n';
import { selectRampsOrders } from '~/selectors/rampsController';
import type { RootState } from '~/store/types';
import { reportRampsError } from '../reportRampsError';
import { checkExistingToken, isHttpUnauthorized } from './signIn';

/** An order and the bank details for its payment. The details are loaded each time, and never stored. */
export function useBankOrder(orderId: string, onSignedOut: () => void) {
  const order = useSelector((state: RootState) =>
    selectRampsOrders(state).find(({ providerOrderId }) => providerOrderId === orderId),
  );
  const [details, setDetails] = useState<TransakPaymentDetails>();
  const [error, setError] = useState<string>();
  const [attempt, setAttempt] = useState(0);

  const read = useEffectEvent(async (isShown: () => boolean) => {
    const { RampsController } = EngineHolder.context;
    try {
      if (!RampsController.state.nativeProviders.transak.isAuthenticated && !(await checkExistingToken())) {
        if (isShown()) onSignedOut();
        return;
      }
      // Read from the controller, because the store may not have a new order yet.
      const known = RampsController.state.orders.find(({ providerOrderId }) => providerOrderId === orderId);
      const { paymentDetails } = await RampsController.transakGetOrder(orderId, known?.walletAddress ?? '');
      // Missing bank details may mean that the user is signed out. This request then fails; its result is not used.
      if (!paymentDetails?.length) await RampsController.transakRequestOtt();
      if (!isShown()) return;
      setDetails(paymentDetails?.[0]);
      if (!paymentDetails?.length) setError(strings('deposit.bank_details.missing'));
    } catch (failure) {
      if (!isShown()) return;
      if (isHttpUnauthorized(failure)) return onSignedOut();
      const context = { message: 'BankDetails: the order could not be read' };
      setError(reportRampsError(failure, context, strings('deposit.bank_details.missing')));
    }
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new attempt reads the order again
  useEffect(() => {
    let isShown = true;
    void read(() => isShown);
    return () => {
      isShown = false;
    };
  }, [orderId, attempt]);

  const readAgain = () => {
    setError(undefined);
    setAttempt(attempt + 1);
  };
  return { order, details, error, readAgain };
}
