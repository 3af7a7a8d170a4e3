import type { RampsQuotesRequest } from '@nembra/ramps-controller';
import { queryOptions } from '@tanstack/react-query';
import { MINUTE, SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';

export const RAMPS_QUOTES_STALE_TIME_MS = 15 * SECOND;

type PaymentMethodsParams = { regionCode: string; providerId: string; assetId?: string };

const keyOfRegion = (regionCode: string) => regionCode.trim().toLowerCase();
const ramps = () => EngineHolder.context.RampsController;

export const rampsPaymentMethodsKeys = {
  all: () => ['ramps', 'paymentMethods'] as const,
  detail: ({ regionCode, providerId }: PaymentMethodsParams) =>
    [...rampsPaymentMethodsKeys.all(), keyOfRegion(regionCode), providerId] as const,
};

export const rampsPaymentMethodsOptions = (params: PaymentMethodsParams) =>
  queryOptions({
    queryKey: [...rampsPaymentMethodsKeys.detail(params), params.assetId],
    queryFn: async () => {
      const { regionCode, assetId, providerId } = params;
      return (await ramps().getPaymentMethods(regionCode, { assetId, provider: providerId })).payments;
    },
    // The controller has the methods of one provider only, so it must be called again when the user returns to an
    // earlier one. It caches the answers itself.
    staleTime: 0,
  });

export const rampsProvidersKeys = {
  all: () => ['ramps', 'providers'] as const,
  detail: ({ regionCode }: { regionCode: string }) => [...rampsProvidersKeys.all(), keyOfRegion(regionCode)] as const,
};

export const rampsProvidersOptions = ({ regionCode }: { regionCode: string }) =>
  queryOptions({
    queryKey: rampsProvidersKeys.detail({ regionCode }),
    queryFn: async () => (await ramps().getProviders(regionCode)).providers,
    staleTime: 15 * MINUTE,
  });

export const rampsQuotesKeys = {
  all: () => ['ramps', 'quotes'] as const,
  detail: ({ assetId = '', amount, walletAddress, paymentMethods = [], providers = [] }: Partial<RampsQuotesRequest>) =>
    [...rampsQuotesKeys.all(), assetId, amount, walletAddress, paymentMethods.join(','), providers.join(',')] as const,
};

export const rampsQuotesOptions = (request: RampsQuotesRequest) =>
  queryOptions({
    queryKey: rampsQuotesKeys.detail(request),
    queryFn: () => ramps().getQuotes(request),
    staleTime: RAMPS_QUOTES_STALE_TIME_MS,
  });

/** All queries for buying and selling. A change of region clears them. */
export const rampsQueries = {
  paymentMethods: { keys: rampsPaymentMethodsKeys, options: rampsPaymentMethodsOptions },
  providers: { keys: rampsProvidersKeys, options: rampsProvidersOptions },
  quotes: { keys: rampsQuotesKeys, options: rampsQuotesOptions },
};
