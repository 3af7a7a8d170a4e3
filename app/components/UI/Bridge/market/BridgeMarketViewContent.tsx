import { Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useDispatch, useSelector, useStore } from 'react-redux';
import { setSourceAmount, setSourceAmountAsMax } from '~/actions/bridge';
import { Keypad } from '~/components/UI/AmountEntry';
import { SWAP_DISCOVERY_FEED_REVAMP_AB_KEY, SWAP_DISCOVERY_FEED_REVAMP_VARIANTS } from '~/core/ABTests';
import { useABTest } from '~/hooks/useABTest';
import { useIsGasIncluded7702Supported, useIsGasIncludedSTXSendBundleSupported } from '~/hooks/useGasIncludedSupport';
import { useIsTradeUnderWay } from '~/hooks/useIsTradeUnderWay';
import type { LatestBalance } from '~/hooks/useLatestBalance';
import { useRefreshSmartTransactionsLiveness } from '~/hooks/useRefreshSmartTransactionsLiveness';
import { strings } from '~/locales/i18n';
import type { RouteParams } from '~/navigation/routes';
import {
  selectDestToken,
  selectIsMaxSourceAmount,
  selectSourceAmount,
  selectSourceToken,
  selectSourceWalletAddress,
} from '~/selectors/bridge';
import type { RootState } from '~/store/types';
import { useParams } from '~/util/navigation/navUtils';
import { trimTrailingZeros } from '~/util/swaps';
import { SwapsBannerList } from '../banners/SwapsBannerList';
import { SwapsConfirmButton } from '../confirm/SwapsConfirmButton';
import { SwapDiscoveryFeed } from '../discovery/SwapDiscoveryFeed';
import { MAX_INPUT_LENGTH } from '../inputs/normalizeSourceAmountToMaxLength';
import { QuickPickButtons } from '../inputs/QuickPickButtons';
import { SwapsInputs } from '../inputs/SwapsInputs';
import { useDefaultSlippage } from '../inputs/useDefaultSlippage';
import { useQuickPickOptions } from '../inputs/useQuickPickOptions';
import { useSwapFiatToggle } from '../inputs/useSwapFiatToggle';
import { useTokenFiatRate } from '../inputs/useTokenFiatRate';
import { useBridgeQuoteDataContext } from '../quote/BridgeQuoteDataProvider';
import { QuoteDetailsCard, QuoteDetailsCardSkeleton, RecipientRow } from '../quote/QuoteDetailsCard';
import { TotalFees } from '../quote/TotalFees';
import { selectDestWalletAddress } from '../quote/tradeRequest';
import { requestQuotes } from '../quote/useQuoteRequests';

const FIAT_DECIMALS = 2;
const NEAR_BOTTOM = 120;
/** The height of the suggestions' heading, their filters and the first row. */
const FIRST_SUGGESTION = 190;

/** The two token cards, the quote and, at the bottom, the keypad and the confirm button. */
export function BridgeMarketViewContent({ latestSourceBalance }: { latestSourceBalance: LatestBalance | undefined }) {
  const tw = useTailwind();
  const dispatch = useDispatch();
  const store = useStore<RootState>();
  const { location, transactionActiveAbTests } = useParams<RouteParams['BridgeView']>();
  const sourceToken = useSelector(selectSourceToken);
  const sourceAmount = useSelector(selectSourceAmount);
  const lacksRecipient = useSelector(
    (state: RootState) => selectSourceWalletAddress(state) && selectDestToken(state) && !selectDestWalletAddress(state),
  );
  const isUnderWay = useIsTradeUnderWay();
  const { activeQuote, isLoading } = useBridgeQuoteDataContext();
  const { variant: discovery } = useABTest(SWAP_DISCOVERY_FEED_REVAMP_AB_KEY, SWAP_DISCOVERY_FEED_REVAMP_VARIANTS);
  const [isNearBottom, setNearBottom] = useState(false);
  const [heights, setHeights] = useState({ window: 0, cards: 0 });
  // Without room for a first row above the keypad, the suggestions' heading would stand alone. They then start below
  // the edge.
  const lacksRoom = heights.window - heights.cards < FIRST_SUGGESTION;
  const [wantsKeypad, setWantsKeypad] = useState(true);
  const tokenFiatRate = useTokenFiatRate(sourceToken);
  const onAmountChange = (amount: string | undefined) => dispatch(setSourceAmount(amount));
  const fiatToggle = useSwapFiatToggle({ sourceToken, sourceAmount, tokenFiatRate, onAmountChange });
  const { isFiatMode, text = '', onType } = fiatToggle;
  const quickPicks = useQuickPickOptions(latestSourceBalance);
  const isTyping = wantsKeypad && !isUnderWay;

  useDefaultSlippage();
  useRefreshSmartTransactionsLiveness(sourceToken?.chainId);
  useIsGasIncludedSTXSendBundleSupported(sourceToken?.chainId);
  useIsGasIncluded7702Supported(sourceToken?.chainId);
  useMaxFollowsBalance(latestSourceBalance);
  // After a trade, the keypad opens for the next amount.
  const isEmpty = !sourceAmount;
  useFocusEffect(useCallback(() => (isEmpty ? setWantsKeypad(true) : undefined), [isEmpty]));
  // When the user returns to a typed amount, the quote is shown instead of the keypad.
  useFocusEffect(useCallback(() => () => setWantsKeypad(false), []));

  const type = (typed: string) => {
    if (typed.length <= MAX_INPUT_LENGTH || typed.length < text.length) onType(typed);
  };

  return (
    <View style={tw('flex-1')}>
      <ScrollView
        style={tw('flex-1')}
        contentContainerStyle={tw('gap-4 px-2 pb-4')}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        scrollEventThrottle={100}
        onLayout={({ nativeEvent: { layout } }) => setHeights(({ cards }) => ({ cards, window: layout.height }))}
        onScroll={({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) =>
          setNearBottom(contentOffset.y + layoutMeasurement.height > contentSize.height - NEAR_BOTTOM)
        }
      >
        <View style={isEmpty && lacksRoom && { minHeight: heights.window }}>
          <View
            onLayout={({ nativeEvent: { layout } }) => setHeights(({ window }) => ({ window, cards: layout.height }))}
          >
            <SwapsInputs
              latestSourceBalance={latestSourceBalance}
              fiatToggle={fiatToggle}
              isTyping={isTyping}
              isDisabled={isUnderWay}
              onPressAmount={() => setWantsKeypad(true)}
            />
          </View>
        </View>
        <SwapsBannerList location={location} latestSourceBalance={latestSourceBalance} />
        {activeQuote ? <QuoteDetailsCard isShort={isTyping} /> : isLoading ? <QuoteDetailsCardSkeleton /> : null}
        {lacksRecipient ? (
          <View style={tw('px-4')}>
            <RecipientRow />
          </View>
        ) : null}
        {isEmpty ? <SwapDiscoveryFeed mode={discovery.mode} isNearBottom={isNearBottom} /> : null}
      </ScrollView>
      <View style={tw('gap-3 px-6 pb-8 pt-3')}>
        {isTyping ? (
          <View style={tw('gap-1')}>
            <QuickPickButtons show={quickPicks.length > 0} options={quickPicks} />
            <Keypad
              value={text}
              decimals={isFiatMode ? FIAT_DECIMALS : (sourceToken?.decimals ?? 0)}
              onChange={({ value }) => type(value)}
            />
          </View>
        ) : activeQuote ? (
          <View>
            <TotalFees />
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="text-center">
              {strings('bridge.disclaimer')}
            </Text>
          </View>
        ) : null}
        <SwapsConfirmButton
          isKeypadOpen={isTyping}
          onReview={() => setWantsKeypad(false)}
          onRefresh={() => requestQuotes(store.getState())}
          location={location}
          transactionActiveAbTests={transactionActiveAbTests}
        />
      </View>
    </View>
  );
}

/** Keeps a maximum amount equal to the balance when that changes. */
function useMaxFollowsBalance(balance: LatestBalance | undefined): void {
  const dispatch = useDispatch();
  const isMax = useSelector(selectIsMaxSourceAmount);
  const amount = useSelector(selectSourceAmount);
  const most = balance && trimTrailingZeros(balance.displayBalance);
  useEffect(() => {
    if (isMax && most && most !== amount) dispatch(setSourceAmountAsMax(most));
  }, [dispatch, isMax, most, amount]);
}
