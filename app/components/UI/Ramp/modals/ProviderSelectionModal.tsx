import {
  type BottomSheetRef,
  FontWeight,
  ListItem,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity, isCaipChainId } from '@nembra/primitives';
import {
  isCustomActionQuote,
  providerServesAsset,
  type RampsProvider,
  type RampsQuote,
} from '@nembra/ramps-controller';
import { useQuery } from '@tanstack/react-query';
import { useMemo, useRef } from 'react';
import { View } from 'react-native';
import { useStore } from 'react-redux';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { locale, strings } from '~/locales/i18n';
import { getOrders } from '~/selectors/fiatOrders';
import { selectRampsOrders } from '~/selectors/rampsController';
import type { RootState } from '~/store/types';
import { useParams } from '~/util/navigation/navUtils';
import { useRampNavigation } from '../flowNavigation';
import { useRampAccountAddress } from '../hooks/useRampAccountAddress';
import { useRampsTokens } from '../hooks/useRampsCatalogue';
import { useRampsPaymentMethods } from '../hooks/useRampsPaymentMethods';
import { useRampsProviders } from '../hooks/useRampsProviders';
import { PaymentMethodIcon } from '../PaymentMethodIcon';
import { completedOrdersFromFiatOrders, completedOrdersFromRampsOrders } from '../preferredProvider';
import { rampsQuotesOptions } from '../queries/rampsQueries';

type ProviderSelectionParams = { amount?: number; assetId?: string; skipQuotes?: boolean };

/** Selects the provider. Those that sell the token come first. */
export function ProviderSelectionModal() {
  const tw = useTailwind();
  const { goBack } = useRampNavigation();
  const { amount = 0, skipQuotes = false, ...params } = useParams<ProviderSelectionParams>();
  const { providers, selectedProvider, setSelectedProvider, isLoading } = useRampsProviders();
  const { selectedToken: token } = useRampsTokens();
  const { selectedPaymentMethod: method } = useRampsPaymentMethods();
  const walletAddress = useRampAccountAddress(isCaipChainId(token?.chainId) ? token.chainId : undefined);
  const { getState } = useStore<RootState>();
  const usedProviderIds = useMemo(
    () =>
      [
        ...completedOrdersFromRampsOrders(selectRampsOrders(getState())),
        ...completedOrdersFromFiatOrders(getOrders(getState())),
      ].map(({ providerId }) => providerId),
    [getState],
  );
  const sheet = useRef<BottomSheetRef>(null);

  const assetId = params.assetId ?? token?.assetId;
  const [selling, others] = groupProviders(providers, assetId);
  const hasQuotes = !skipQuotes && amount > 0 && selling.length > 0 && Boolean(assetId && walletAddress && method);
  const { data, isFetching } = useQuery({
    ...rampsQuotesOptions({
      assetId: assetId ?? '',
      amount,
      walletAddress: walletAddress ?? '',
      providers: selling.map(({ id }) => id),
      paymentMethods: method ? [method.id] : [],
    }),
    enabled: hasQuotes,
    retry: false,
  });

  const draw = (provider: RampsProvider) => {
    const quote = data?.success.find((one) => one.provider === provider.id && !isCustomActionQuote(one));
    return (
      <ListItem
        key={provider.id}
        testID={`provider-${provider.id}`}
        isSelected={provider.id === selectedProvider?.id}
        title={provider.name}
        description={getProviderTag(provider.id, quote, usedProviderIds) ?? undefined}
        value={quote ? `${formatTokenQuantity(quote.quote.amountOut, locale)} ${token?.symbol ?? ''}` : undefined}
        endAccessory={!quote && isFetching && hasQuotes ? <Skeleton width={80} /> : undefined}
        onPress={() => sheet.current?.onCloseBottomSheet(() => setSelectedProvider(provider.id))}
      />
    );
  };

  return (
    <TitledSheet ref={sheet} title={strings('fiat_on_ramp.providers')} goBack={goBack}>
      {method && hasQuotes ? (
        <PaymentMethodBanner paymentMethodName={method.name} paymentType={method.paymentType} />
      ) : null}
      <View role="radiogroup">
        {isLoading ? [0, 1, 2].map((index) => <Skeleton key={index} height={48} style={tw('my-3')} />) : null}
        {selling.map(draw)}
        {others.length > 0 ? <SeparatorItem /> : null}
        {others.map(draw)}
      </View>
    </TitledSheet>
  );
}

function PaymentMethodBanner({ paymentMethodName, paymentType }: { paymentMethodName: string; paymentType?: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('flex-row items-center gap-3 pb-2')}>
      <View style={tw('h-9 w-9 items-center justify-center rounded-full bg-muted')}>
        <PaymentMethodIcon paymentMethodType={paymentType} size="sm" />
      </View>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="shrink">
        {strings('fiat_on_ramp.quotes_displayed_for', { paymentMethodName })}
      </Text>
    </View>
  );
}

const SeparatorItem = () => (
  <Text
    variant={TextVariant.BodySm}
    fontWeight={FontWeight.Medium}
    color={TextColor.TextAlternative}
    twClassName="pb-1 pt-4"
  >
    {strings('fiat_on_ramp.other_options')}
  </Text>
);

function groupProviders(providers: readonly RampsProvider[], assetId: string | undefined) {
  const sells = (provider: RampsProvider) => !assetId || providerServesAsset(provider, assetId);
  return [providers.filter(sells), providers.filter((provider) => !sells(provider))] as const;
}

export function getProviderTag(
  providerId: string,
  quote: Pick<RampsQuote, 'metadata'> | undefined,
  usedProviderIds: readonly string[],
): string | null {
  if (usedProviderIds.includes(providerId)) return strings('fiat_on_ramp.previously_used');
  const { isMostReliable, isBestRate } = quote?.metadata?.tags ?? {};
  if (isMostReliable) return strings('fiat_on_ramp.most_reliable');
  return isBestRate ? strings('fiat_on_ramp.best_rate') : null;
}
