/*
 * Lists the selected provider's payment methods in a bottom sheet, each with the amount it would
 * yield or the reason why it has no quote. Provider, token, region and methods come from the
 * shared ramps hooks, and one query fetches the quotes for all methods together. Drawing a row
 * picks out that method's quotes. Choosing a method or changing the provider first closes the
 * sheet, and the actual step is handed over as the close callback.
 */
import { BannerAlert, type BottomSheetRef, ListItem, Skeleton, TextButton, useTailwind } from '@nembra/design-system';
import { formatTokenQuantity, isCaipChainId } from '@nembra/primitives';
import { isCustomActionQuote, type RampsPaymentMethod } from '@nembra/ramps-controller';
import { useQuery } from '@tanstack/react-query';
import { useRef } from 'react';
import { View } from 'react-native';
import { TitledSheet } from '~/component-library/components/BottomSheets/TitledSheet';
import { trackEvent } from '~/core/Ramps';
import { locale, strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { useParams } from '~/util/navigation/navUtils';
import { getProviderLimitMessage, renderDelayToken, timeToDescription } from '~/util/ramps';
import { useRampNavigation } from '../flowNavigation';
import { useRampAccountAddress } from '../hooks/useRampAccountAddress';
import { useRampsTokens } from '../hooks/useRampsCatalogue';
import { useRampsPaymentMethods } from '../hooks/useRampsPaymentMethods';
import { useRampsProviders } from '../hooks/useRampsProviders';
import { useRampsUserRegion } from '../hooks/useRampsUserRegion';
import { PaymentMethodIcon } from '../PaymentMethodIcon';
import { rampsQuotesOptions } from '../queries/rampsQueries';
import { PAYMENT_SELECTION_MODAL_TEST_IDS, paymentMethodTestId } from '../testIds';

const { MODALS } = RouteNames.RAMP;

/** Selects the payment method, and shows what the user receives with each. */
export function PaymentSelectionModal() {
  const tw = useTailwind();
  const { goBack, navigate } = useRampNavigation();
  // Without an amount the sheet still works as a plain picker: 0 disables the quotes query and
  // hides the values.
  const { amount = 0 } = useParams<{ amount?: number }>();
  const { userRegion } = useRampsUserRegion();
  const { selectedProvider: provider } = useRampsProviders();
  const { selectedToken: token } = useRampsTokens();
  const { paymentMethods, selectedPaymentMethod, setSelectedPaymentMethod, isLoading, error } =
    useRampsPaymentMethods();
  // The receiving address depends on the token's chain, so there is none, and no quote request,
  // until a token with a valid CAIP chain id is selected.
  const walletAddress = useRampAccountAddress(isCaipChainId(token?.chainId) ? token.chainId : undefined);
  const sheet = useRef<BottomSheetRef>(null);
  // The fallback values only fill the options while something is missing; `enabled` then keeps the
  // request from being sent. If the request fails as a whole with no earlier data, `quotes` is
  // undefined and the rows show their usual delay instead of a failure.
  const { data: quotes, isFetching } = useQuery({
    ...rampsQuotesOptions({
      assetId: token?.assetId ?? '',
      amount,
      walletAddress: walletAddress ?? '',
      providers: provider ? [provider.id] : [],
      paymentMethods: paymentMethods.map(({ id }) => id),
    }),
    enabled: Boolean(amount > 0 && token && walletAddress && provider && paymentMethods.length > 0),
    retry: false,
  });

  const choose = ({ id }: RampsPaymentMethod) => {
    trackEvent('RAMPS_PAYMENT_METHOD_SELECTED', {
      payment_method_id: id,
      ramp_type: 'UNIFIED_BUY_2',
      region: userRegion?.regionCode ?? '',
      is_authenticated: false,
    });
    // The selection is stored from the close callback, so the event above is tracked before the
    // choice takes effect.
    sheet.current?.onCloseBottomSheet(() => setSelectedPaymentMethod(id));
  };
  const changeProvider = () => {
    trackEvent('RAMPS_CHANGE_PROVIDER_BUTTON_CLICKED', {
      current_provider: provider?.name,
      location: 'Payment Selection',
      ramp_type: 'UNIFIED_BUY_2',
    });
    // The amount travels along so that the provider sheet can work with the same sum.
    sheet.current?.onCloseBottomSheet(() =>
      navigate(MODALS.ID, { screen: MODALS.PROVIDER_SELECTION, params: { amount } }),
    );
  };

  // Builds one row. It refers to `describeFailure`, which is declared further down; this works
  // because rows are drawn only in the returned markup, after both constants are set.
  const draw = (method: RampsPaymentMethod) => {
    const own = quotes?.success.filter(({ quote }) => quote.paymentMethod === method.id) ?? [];
    // Custom action quotes are passed over for the displayed amount but still count in `own`, so a
    // method that has only such quotes shows neither an amount nor a failure.
    const quote = own.find((one) => !isCustomActionQuote(one));
    // A failure is reported only once an answer is in and no fetch is running, so rows do not
    // flash an error while quotes load.
    const hasFailed = !isFetching && quotes !== undefined && own.length === 0;
    // A single number serves as both ends of the range: `[5]` gives 5 and 5, while `[5, 10]` gives
    // 5 and 10. A method without a delay gets no description.
    const [shortest = 0, longest = shortest] = method.delay ?? [];
    const delay = method.delay && timeToDescription([shortest, longest]).map(renderDelayToken).join(' ');
    return (
      <ListItem
        key={method.id}
        testID={paymentMethodTestId(method.id)}
        isSelected={method.id === selectedPaymentMethod?.id}
        startAccessory={<PaymentMethodIcon paymentMethodType={method.paymentType} size="lg" />}
        title={method.name}
        description={hasFailed ? describeFailure(method) : delay}
        descriptionProps={{ numberOfLines: 2 }}
        value={
          quote && amount > 0
            ? `${formatTokenQuantity(quote.quote.amountOut, locale)} ${token?.symbol ?? ''}`
            : undefined
        }
        onPress={() => choose(method)}
      />
    );
  };
  // Prefers a message about the provider's limits and falls back to a general text. The backend
  // error is looked up by provider, not by method, so several failed rows can receive the same
  // one.
  const describeFailure = ({ id }: RampsPaymentMethod) =>
    getProviderLimitMessage({
      provider,
      fiatCurrency: userRegion?.country.currency,
      paymentMethodId: id,
      amount,
      backendError: quotes?.error.find((one) => one.provider === provider?.id && one.error)?.error,
    }) ?? strings('fiat_on_ramp.quote_unavailable');

  // The order of the cases matters: an empty list means "no methods" only after loading and errors
  // are ruled out. The provider link stands outside these cases, so the user can switch provider
  // even if this one offers nothing.
  return (
    <TitledSheet
      ref={sheet}
      title={strings('fiat_on_ramp.pay_with')}
      goBack={goBack}
      closeButtonProps={{ testID: PAYMENT_SELECTION_MODAL_TEST_IDS.HEADER_CLOSE_BUTTON }}
    >
      {isLoading ? (
        [0, 1].map((index) => <Skeleton key={index} height={48} style={tw('my-3')} />)
      ) : error ? (
        <BannerAlert severity="danger" description={error} />
      ) : paymentMethods.length === 0 ? (
        <BannerAlert severity="warning" description={strings('fiat_on_ramp.no_payment_methods_available')} />
      ) : (
        <View role="radiogroup">{paymentMethods.map(draw)}</View>
      )}
      {provider ? (
        <View style={tw('flex-row pt-4')}>
          <TextButton onPress={changeProvider}>
            {strings('fiat_on_ramp.bought_from', { provider: provider.name })}
          </TextButton>
        </View>
      ) : null}
    </TitledSheet>
  );
}
