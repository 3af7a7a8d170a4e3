import {
  ButtonIcon,
  ChoiceRow,
  HelpText,
  Screen,
  SelectButton,
  Text,
  TextColor,
  useTailwind,
} from '@nembra/design-system';
import { formatTokenQuantity, fromTokenMinimalUnit, toTokenMinimalUnit } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import {
  AmountFigure,
  AmountKeyboard,
  percentAmounts,
  type QuickAmount,
  useKeyHeights,
} from '~/components/UI/AmountEntry';
import { ErrorView, PaymentMethodIcon } from '~/components/UI/Ramp';
import { OrderTokenAvatar } from '~/components/UI/RampOrders';
import { trackEvent } from '~/core/Ramps';
import { useMask } from '~/hooks/useMask';
import { locale, strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { useParams } from '~/util/navigation/navUtils';
import { getAssetId, type RampIntent } from '~/util/ramps';
import { TraceName, trace } from '~/util/trace';
import { describeTrade } from '../describeTrade';
import {
  createAggregatorSettingsModalNavigationDetails,
  createAssetSelectorNavDetails,
  createFiatSelectorModalNavigationDetails,
  createIncompatibleAccountTokenModalNavigationDetails,
  createPaymentMethodSelectorModalNavigationDetails,
  createQuotesNavDetails,
  createRegionSelectorModalNavigationDetails,
  createUnsupportedRegionModalNavigationDetails,
} from '../navigation';
import { useRampSDK } from '../sdk/RampSDKProvider';
import { useRampSdkMethod } from '../sdk/useRampSdkMethod';
import { AggregatorAmountSelectorsIDs as IDs } from '../testIds';
import { findSaleObstacle, fitAmount, getShare } from './readSaleAmount';
import { useIntentAmount } from './useIntentAmount';
import { useSaleFunds } from './useSaleFunds';

/** Asks for the amount to buy or sell, the token and the payment method. */
export function AggregatorAmount() {
  const tw = useTailwind();
  const mask = useMask();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const sdk = useRampSDK();
  const { isBuy, selectedAddress, selectedAsset, selectedFiatCurrencyId, selectedPaymentMethodId, selectedRegion } =
    sdk;
  const intent = useParams<RampIntent>();
  const { setIntent } = sdk;
  useEffect(() => setIntent(() => intent), [intent, setIntent]);

  const [typed, setText] = useState('');
  const fiatCurrency = sdk.fiatCurrencies.find(({ id }) => id === selectedFiatCurrencyId);
  const paymentMethod = sdk.paymentMethods.find(({ id }) => id === selectedPaymentMethodId);
  useIntentAmount(setText, fiatCurrency);

  const funds = useSaleFunds();
  const [{ data: limits }] = useRampSdkMethod(
    isBuy ? 'getLimits' : 'getSellLimits',
    selectedRegion?.id,
    selectedPaymentMethodId ? [selectedPaymentMethodId] : undefined,
    selectedAsset?.id,
    selectedFiatCurrencyId ?? undefined,
  );

  const decimals = (isBuy ? fiatCurrency?.decimals : selectedAsset?.decimals) ?? 2;
  const text = fitAmount(typed, decimals);
  const amount = Number(text);
  const unit = (isBuy ? fiatCurrency?.symbol : selectedAsset?.symbol) ?? '';
  const write = (value: number) => `${formatTokenQuantity(value, locale)} ${unit}`;
  const units = isBuy || !text ? 0n : toTokenMinimalUnit(text, decimals);
  const obstacle = isBuy ? undefined : findSaleObstacle({ units, ...funds });
  const amountError =
    (obstacle && strings(`fiat_on_ramp_aggregator.amount.${obstacle}`, { symbol: unit })) ??
    (limits && amount > 0 && amount < limits.minAmount
      ? strings('fiat_on_ramp_aggregator.amount.minimum', { amount: write(limits.minAmount) })
      : undefined) ??
    (limits && amount > limits.maxAmount
      ? strings('fiat_on_ramp_aggregator.amount.maximum', { amount: write(limits.maxAmount) })
      : undefined);

  const quickAmounts: QuickAmount[] | undefined = isBuy
    ? limits?.quickAmounts?.map((sum) => ({
        label: write(sum),
        isSelected: amount === sum,
        onPress: () => setText(String(sum)),
      }))
    : percentAmounts(
        funds.balance ? (percent) => setText(fromTokenMinimalUnit(getShare(percent, funds), decimals)) : undefined,
      );

  const getQuotes = () => {
    if (!selectedAddress) return navigate(...createIncompatibleAccountTokenModalNavigationDetails());
    if (!selectedAsset || !fiatCurrency) return;
    // Passed as text, so that no digit of a token amount is lost.
    const value = isBuy ? amount : text.replace(/\.$/, '');
    navigate(
      ...createQuotesNavDetails({ amount: value, asset: selectedAsset, fiatCurrency, walletAddress: selectedAddress }),
    );
    trace({ name: TraceName.RampQuoteLoading, tags: { rampType: sdk.rampType } });
    const trade = {
      amount: value,
      asset: selectedAsset,
      fiatCurrency,
      isBuy,
      paymentMethodId: selectedPaymentMethodId,
    };
    trackEvent(isBuy ? 'ONRAMP_QUOTES_REQUESTED' : 'OFFRAMP_QUOTES_REQUESTED', {
      ...describeTrade(trade),
      location: isBuy ? 'Amount to Buy Screen' : 'Amount to Sell Screen',
    });
  };

  const isUnserved = selectedRegion !== null && !sdk.isRegionServed;
  useEffect(() => {
    if (isUnserved) navigate(...createUnsupportedRegionModalNavigationDetails());
  }, [isUnserved, navigate]);

  const direction = isBuy ? 'buy' : 'sell';
  const symbol = selectedAsset?.symbol;
  // In many languages the token comes first in this title, so without a token a different text is needed.
  const title = symbol
    ? strings(`fiat_on_ramp_aggregator.${direction}_symbol`, { symbol })
    : strings(`homepage.actions.${direction}`);
  // On a short phone, a whole row for the token would be out of sight below the others.
  const { isShort } = useKeyHeights();
  const asset = selectedAsset && {
    label: strings(`fiat_on_ramp_aggregator.${isBuy ? 'you_buy' : 'you_sell'}`),
    name: selectedAsset.name ?? selectedAsset.symbol,
    token: { symbol: selectedAsset.symbol, assetId: getAssetId(selectedAsset) },
  };
  const chooseAsset = () => navigate(...createAssetSelectorNavDetails());
  return (
    <Screen
      title={title}
      onBack={goBack}
      testID={IDs.CONTAINER}
      headerEndAccessory={
        <ButtonIcon
          iconName="Setting"
          accessibilityLabel={strings('fiat_on_ramp_aggregator.settings.title')}
          onPress={() => navigate(...createAggregatorSettingsModalNavigationDetails())}
          testID={IDs.SETTINGS}
        />
      }
      footer={
        sdk.error ? undefined : (
          <View style={tw('-mb-6 -mt-4')}>
            <AmountKeyboard
              value={text}
              decimals={decimals}
              onChange={({ value }) => setText(value)}
              quickAmounts={quickAmounts?.length ? quickAmounts : undefined}
              amountError={amountError}
              submitLabel={strings('fiat_on_ramp_aggregator.get_quotes')}
              submitDisabled={!(amount > 0) || isUnserved || !selectedAsset}
              isSubmitting={sdk.isLoading && !selectedAsset}
              onSubmit={getQuotes}
            />
          </View>
        )
      }
    >
      {sdk.error ? (
        <ErrorView description={strings('fiat_on_ramp_aggregator.offer_unreadable')} ctaOnPress={sdk.reload} />
      ) : (
        <View style={tw('grow gap-3 pb-4')}>
          <AmountFigure text={text} unit={unit} hasError={amountError !== undefined} />
          {isBuy ? null : (
            <Text color={TextColor.TextAlternative} testID={IDs.BALANCE}>
              {strings('fiat_on_ramp_aggregator.amount.balance', {
                amount: `${funds.balance === undefined ? '—' : mask(formatTokenQuantity(fromTokenMinimalUnit(funds.balance, decimals), locale))} ${unit}`,
              })}
            </Text>
          )}
          <View style={tw('flex-row flex-wrap gap-2')}>
            {isShort && asset ? (
              <SelectButton
                testID={IDs.ASSET}
                accessibilityLabel={`${asset.label}, ${asset.name}`}
                startAccessory={<OrderTokenAvatar {...asset.token} size="xs" />}
                onPress={chooseAsset}
              >
                {symbol}
              </SelectButton>
            ) : null}
            <SelectButton
              testID={IDs.PAYMENT_METHOD}
              startAccessory={<PaymentMethodIcon paymentMethodType={selectedPaymentMethodId?.split('/').at(-1)} />}
              placeholder={strings('fiat_on_ramp_aggregator.payment_method_title')}
              onPress={() => navigate(...createPaymentMethodSelectorModalNavigationDetails())}
            >
              {paymentMethod?.name}
            </SelectButton>
            <SelectButton
              testID={IDs.FIAT_CURRENCY}
              accessibilityLabel={strings('fiat_on_ramp_aggregator.currency_title')}
              onPress={() => navigate(...createFiatSelectorModalNavigationDetails())}
            >
              {fiatCurrency?.symbol}
            </SelectButton>
            <SelectButton
              testID={IDs.REGION}
              accessibilityLabel={strings('fiat_on_ramp_aggregator.region_title')}
              onPress={() => navigate(...createRegionSelectorModalNavigationDetails())}
            >
              {selectedRegion?.name}
            </SelectButton>
          </View>
          {asset && !isShort ? (
            <ChoiceRow
              testID={IDs.ASSET}
              avatar={<OrderTokenAvatar {...asset.token} size="lg" />}
              label={asset.label}
              value={asset.name}
              onPress={chooseAsset}
            />
          ) : null}
          {isUnserved ? (
            <HelpText severity="warning">
              {strings('fiat_on_ramp_aggregator.region_unserved', { region: selectedRegion?.name ?? '' })}
            </HelpText>
          ) : null}
        </View>
      )}
    </Screen>
  );
}
