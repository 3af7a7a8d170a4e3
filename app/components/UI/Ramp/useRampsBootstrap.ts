import { useEffect } from 'react';
import { useSelector } from 'react-redux';
import { MINUTE } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import { reportMissedEnds } from '~/core/Ramps';
import { reactQueryService } from '~/core/ReactQueryService';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectUserRegion } from '~/selectors/rampsController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { useRampsPaymentMethods } from './hooks/useRampsPaymentMethods';
import { useRampsProviders } from './hooks/useRampsProviders';
import { findPaidOrders } from './native/findPaidOrders';

/** A service that failed often is left alone for half as long. */
const RETRY_MS = MINUTE;

/** Keeps what is on offer in the user's region at hand, and every order followed. */
export function useRampsBootstrap(): void {
  useRampsProviders({ enableSideEffects: true });
  useRampsPaymentMethods();
  const regionCode = useSelector(selectUserRegion)?.regionCode;
  const isAllowed = useSelector(selectBasicFunctionalityEnabled);
  const isOffline = useSelector(selectIsOffline);
  const isReachable = isAllowed && !isOffline;

  useEffect(() => {
    const { orders } = EngineHolder.context.RampsController.state;
    // Most people have none, and need none of that code.
    if (orders.length > 0) reportMissedEnds(orders);
  }, []);

  useEffect(() => {
    if (!isReachable) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    const load = async () => {
      const isLoaded = await loadCatalogue(regionCode).catch(() => false);
      if (!isLoaded && !isOver) timer = setTimeout(load, RETRY_MS);
    };
    load();
    return () => {
      isOver = true;
      clearTimeout(timer);
    };
  }, [isReachable, regionCode]);
}

async function loadCatalogue(regionCode: string | undefined): Promise<true> {
  const { RampsController } = EngineHolder.context;
  // Orders are followed also where the catalogue cannot be had.
  await RampsController.init().finally(() => RampsController.startOrderPolling());
  void findPaidOrders();
  if (regionCode) await RampsController.getTokens(regionCode, 'buy');
  const hasFailed = ({ state }: { state: { status: string } }) => state.status === 'error';
  await reactQueryService.queryClient.refetchQueries({ queryKey: ['ramps'], predicate: hasFailed });
  return true;
}
