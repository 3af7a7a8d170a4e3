import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { EngineHolder } from '~/core/Engine/holder';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectUserRegion } from '~/selectors/rampsController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { useRampsPaymentMethods } from './hooks/useRampsPaymentMethods';
import { useRampsProviders } from './hooks/useRampsProviders';

/** Keeps what is on offer in the user's region at hand, and every order followed. */
export function useRampsBootstrap(): void {
  useRampsProviders({ enableSideEffects: true });
  useRampsPaymentMethods();
  const regionCode = useSelector(selectUserRegion)?.regionCode;
  const isAllowed = useSelector(selectBasicFunctionalityEnabled);
  const isOffline = useSelector(selectIsOffline);
  const isReachable = isAllowed && !isOffline;

  useEffect(() => {
    if (!isReachable) return;
    const { RampsController } = EngineHolder.context;
    // Orders are followed also where the catalogue cannot be had.
    RampsController.init()
      .catch(() => undefined)
      .then(() => RampsController.startOrderPolling());
  }, [isReachable]);

  useEffect(() => {
    if (!regionCode || !isReachable) return;
    // A failure stands in the controller's state, where the screens read it.
    EngineHolder.context.RampsController.getTokens(regionCode, 'buy').catch(() => undefined);
  }, [regionCode, isReachable]);
}
