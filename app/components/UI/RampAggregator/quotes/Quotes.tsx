import {
  BannerAlert,
  BannerAlertSeverity,
  Button,
  QuoteCountdown,
  Screen,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import type { CryptoCurrency, FiatCurrency, Quote } from '@nembra/on-ramp-sdk';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import { useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import Animated, { useAnimatedScrollHandler, useSharedValue } from 'react-native-reanimated';
import { ErrorView } from '~/components/UI/Ramp';
import { type RampEventName, trackEvent } from '~/core/Ramps';
import { locale, strings } from '~/locales/i18n';
import { formatAmountMaxPrecision, formatFiat } from '~/util/amounts';
import { useParams } from '~/util/navigation/navUtils';
import { endTrace, TraceName } from '~/util/trace';
import { POLLING_CYCLES, POLLING_INTERVAL } from '../config';
import { describeTrade } from '../describeTrade';
import { useRampSDK } from '../sdk/RampSDKProvider';
import { QuoteSelectors } from '../testIds';
import { LoadingQuotes } from './LoadingQuotes';
import { QuoteRow } from './QuoteRow';
import { RevealedHeader } from './RevealedHeader';
import { useOpenProvider } from './useOpenProvider';
import { useQuoteCycles } from './useQuoteCycles';
import { useQuotesAndCustomActions } from './useQuotes';

export type QuotesParams = {
  amount: number | string;
  asset: CryptoCurrency;
  fiatCurrency: FiatCurrency;
  /** The account that trades, even if another one has been selected since. */
  walletAddress: string;
};

/** The providers' quotes. Only the recommended one is shown until the user asks for the others. */
export function Quotes() {
  const tw = useTailwind();
  const { goBack } = useNavigation();
  const { amount, asset, fiatCurrency, walletAddress } = useParams<QuotesParams>();
  const { isBuy, selectedPaymentMethodId } = useRampSDK();
  const {
    customOffers,
    error,
    isFetching,
    pastProviderIds,
    query,
    quotes,
    quotesByPriceWithoutError,
    recommendedCustomAction,
    recommendedQuote,
  } = useQuotesAndCustomActions(amount, walletAddress);
  const { cyclesLeft, expiresAt, isOver, start } = useQuoteCycles(query);
  const { isOpening, error: openingError, openProvider } = useOpenProvider(walletAddress);
  const [isExpanded, setExpanded] = useState(false);
  const [chosenId, setChosenId] = useState<string>();
  const scrollY = useSharedValue(0);
  const onScroll = useAnimatedScrollHandler(({ contentOffset }) => {
    scrollY.value = contentOffset.y;
  }, []);

  const trade = describeTrade({ amount, asset, fiatCurrency, isBuy, paymentMethodId: selectedPaymentMethodId });
  const track = (event: 'QUOTES_EXPANDED' | 'QUOTES_REQUESTED', properties: Parameters<typeof trackEvent>[1]) => {
    const name: RampEventName = `${isBuy ? 'ONRAMP' : 'OFFRAMP'}_${event}`;
    if (asset.network?.chainId) trackEvent(name, { ...trade, ...properties });
  };
  const fetchQuotes = () => {
    start();
    track('QUOTES_REQUESTED', { location: 'Quotes Screen' });
  };
  const fetchFirst = useEffectEvent(fetchQuotes);
  useEffect(() => fetchFirst(), []);

  const expand = () => {
    setExpanded(true);
    const names = quotesByPriceWithoutError.map(({ provider }) => provider.name);
    track('QUOTES_EXPANDED', {
      refresh_count: POLLING_CYCLES - cyclesLeft,
      results_count: names.length,
      provider_onramp_first: names[0],
      provider_onramp_list: names.filter((name) => name !== undefined),
      previously_used_count: quotesByPriceWithoutError.filter(({ provider }) => pastProviderIds.includes(provider.id))
        .length,
    });
  };

  const isAnswered = !isFetching && (quotes !== undefined || error !== null);
  useEffect(() => {
    if (isAnswered) endTrace({ name: TraceName.RampQuoteLoading });
  }, [isAnswered]);

  const keyOf = ({ provider, paymentMethod }: Quote) => `${provider.id} ${paymentMethod}`;
  const customId = recommendedCustomAction?.buy.providerId;
  // A quote with a price is preselected before an offer without one.
  const recommended = [recommendedQuote, customOffers.find(({ provider }) => provider.id === customId)].filter(
    (quote) => quote !== undefined,
  );
  const others = [...quotesByPriceWithoutError, ...customOffers].filter((quote) => !recommended.includes(quote));
  const shown = isExpanded ? [...recommended, ...others] : recommended;
  const chosen = shown.find((quote) => keyOf(quote) === chosenId) ?? shown[0];
  const sum = isBuy
    ? formatFiat(new BigNumber(amount), fiatCurrency.symbol)
    : `${formatAmountMaxPrecision(locale, String(amount))} ${asset.symbol}`;
  const title = strings(`fiat_on_ramp_aggregator.quotes_title.${isBuy ? 'buy' : 'sell'}`, {
    amount: sum,
    symbol: asset.symbol,
  });
  const rowOf = (quote: Quote) => (
    <QuoteRow
      key={keyOf(quote)}
      quote={quote}
      isBuy={isBuy}
      symbol={asset.symbol}
      currency={fiatCurrency.symbol}
      isRecommended={quote === recommendedQuote}
      isUsedBefore={pastProviderIds.includes(quote.provider.id)}
      isHighlighted={quote === chosen}
      onPress={() => setChosenId(keyOf(quote))}
    />
  );
  const isWithoutQuotes = isAnswered && !chosen;

  return (
    <Screen
      isScrollable={false}
      header={
        <RevealedHeader
          title={title}
          scrollY={scrollY}
          onBack={goBack}
          backButtonProps={{ testID: QuoteSelectors.CLOSE_BUTTON }}
        />
      }
      testID={QuoteSelectors.QUOTES}
      footer={
        isOver ? (
          <Button size="lg" isFullWidth onPress={fetchQuotes}>
            {strings('fiat_on_ramp_aggregator.get_new_quotes')}
          </Button>
        ) : chosen ? (
          <Button
            size="lg"
            isFullWidth
            isLoading={isOpening}
            isDisabled={isFetching}
            onPress={() => void openProvider(chosen)}
          >
            {strings('fiat_on_ramp_aggregator.continue_with', { provider: chosen.provider.name ?? '' })}
          </Button>
        ) : undefined
      }
    >
      {/* The selected row extends into the side margins. */}
      <Animated.ScrollView
        style={tw('-mx-6')}
        contentContainerStyle={tw('px-6 pb-4')}
        onScroll={onScroll}
        showsVerticalScrollIndicator={false}
      >
        <Text variant={TextVariant.HeadingLg}>{title}</Text>
        <Text color={TextColor.TextAlternative} twClassName="pb-4 pt-2">
          {strings('fiat_on_ramp_aggregator.quotes_description')}
        </Text>
        {openingError ? <BannerAlert severity={BannerAlertSeverity.Warning} description={openingError} /> : null}
        {isWithoutQuotes ? (
          <ErrorView
            icon="info"
            title={strings('fiat_on_ramp_aggregator.no_quotes.title')}
            description={strings('fiat_on_ramp_aggregator.no_quotes.description')}
            ctaOnPress={fetchQuotes}
          />
        ) : chosen ? (
          <View style={tw('gap-4')}>
            <View>{recommended.map(rowOf)}</View>
            {isOver ? (
              <Text color={TextColor.TextAlternative}>{strings('fiat_on_ramp_aggregator.quotes_expired')}</Text>
            ) : (
              <QuoteCountdown
                expiresAt={expiresAt}
                lifeMs={POLLING_INTERVAL}
                describe={({ clock }) => strings('fiat_on_ramp_aggregator.new_quotes_in', { time: clock })}
              />
            )}
            {isExpanded ? (
              <View testID={QuoteSelectors.EXPANDED_QUOTES_SECTION}>{others.map(rowOf)}</View>
            ) : others.length > 0 ? (
              <Button variant="tertiary" isFullWidth onPress={expand}>
                {strings('fiat_on_ramp_aggregator.explore_more_options')}
              </Button>
            ) : null}
          </View>
        ) : (
          <LoadingQuotes />
        )}
      </Animated.ScrollView>
    </Screen>
  );
}
