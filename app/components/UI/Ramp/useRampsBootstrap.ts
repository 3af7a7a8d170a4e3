import { RegionNotServedError } from '@nembra/ramps-controller';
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

/** After repeated errors, a service is not called for half of this time. */
const RETRY_MS = MINUTE;

/** Loads the offers for the user's region, and keeps all orders up to date. */
export function useRampsBootstrap(): void {
  useRampsProviders({ enableSideEffects: true });
  useRampsPaymentMethods();
  const regionCode = useSelector(selectUserRegion)?.regionCode;
  const isAllowed = useSelector(selectBasicFunctionalityEnabled);
  const isOffline = useSelector(selectIsOffline);
  const isReachable = isAllowed && !isOffline;

  useEffect(() => {
    const { orders } = EngineHolder.context.RampsController.state;
    // Most users have no orders, so this code is only loaded if there are any.
    if (orders.length > 0) reportMissedEnds(orders);
  }, []);

  useEffect(() => {
    if (!isReachable) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isOver = false;
    const load = async () => {
      // Where nothing is offered, another attempt finds nothing either.
      const isLoaded = await loadCatalogue(regionCode).catch((error) => error instanceof RegionNotServedError);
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
  await Promise.all([
    // Orders are updated even if the offers cannot be loaded.
    RampsController.init()
      .finally(() => RampsController.startOrderPolling())
      .then(() => void findPaidOrders()),
    // These do not wait for the countries: without a request that fails, they would seem to load for ever.
    regionCode ? RampsController.getTokens(regionCode, 'buy') : undefined,
  ]);
  const hasFailed = ({ state }: { state: { status: string } }) => state.status === 'error';
  await reactQueryService.queryClient.refetchQueries({ queryKey: ['ramps'], predicate: hasFailed });
  return true;
}
