import type { Environment, OnRampNetwork, OnRampSdk, OrdersService, RegionsService } from '@nembra/on-ramp-sdk';
import { fetchFromOutsideService } from '~/core/apiClient';
import { ReduxService } from '~/core/redux/ReduxService';
import { buildSettings } from '~/platform/build-settings';
import { getActivationKeys } from '~/selectors/fiatOrders';

let opening: Promise<OnRampSdk> | undefined;

/** The app's only client of the aggregator. Few users need it, so its code is loaded at the first call. */
export const SDK = {
  regions: async (): Promise<RegionsService> => (await open()).regions(),
  orders: async (): Promise<OrdersService> => (await open()).orders(),
  getNetworks: async (): Promise<OnRampNetwork[]> => (await open()).getNetworks(),
};

export const getSdkEnvironment = (): Environment => 'production';

function open(): Promise<OnRampSdk> {
  opening ??= load().catch((error) => {
    // In a browser, the code cannot be fetched without a network. The next call tries again.
    opening = undefined;
    throw error;
  });
  return opening;
}

async function load(): Promise<OnRampSdk> {
  const { Context, OnRampSdk } = await import('@nembra/on-ramp-sdk');
  const environment = getSdkEnvironment();
  return new OnRampSdk({
    environment,
    hosts: {
      [environment]: { orders: buildSettings.aggregatorOrdersUrl, regions: buildSettings.aggregatorRegionsUrl },
    },
    context: Context.MobileAndroid,
    fetch: fetchFromOutsideService,
    getActivationKeys: () =>
      getActivationKeys(ReduxService.store.getState())
        .filter(({ active }) => active)
        .map(({ key }) => key),
  });
}
