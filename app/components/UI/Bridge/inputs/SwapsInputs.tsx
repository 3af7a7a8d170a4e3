import {
  FontWeight,
  Icon,
  IconColor,
  Text,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { parseAmount } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { View } from 'react-native';
import { useDispatch, useSelector } from 'react-redux';
import {
  setDestAddress,
  setDestToken,
  setIsDestTokenManuallySet,
  setSourceAmount,
  setSourceToken,
} from '~/actions/bridge';
import { TokenSelectorType } from '~/constants/swaps';
import { type LatestBalance, useLatestBalance } from '~/hooks/useLatestBalance';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import {
  selectBridgeBalanceRefreshKey,
  selectDestToken,
  selectSourceAmount,
  selectSourceToken,
} from '~/selectors/bridge';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatAmountWithLocaleSeparators } from '~/util/amounts';
import { playImpact } from '~/util/haptics';
import { formatCurrency, formatSecondaryTokenAmount, getCurrencySymbol } from '~/util/swaps';
import { useBridgeQuoteDataContext } from '../quote/BridgeQuoteDataProvider';
import { BridgeViewSelectorsIDs as IDs } from '../testIds';
import { useSwapHaptics } from '../useSwapHaptics';
import { TokenCard } from './TokenCard';
import { useFormattedBalanceWithThreshold } from './useFormattedBalanceWithThreshold';
import type { useSwapFiatToggle } from './useSwapFiatToggle';
import { useTokenFiatRate } from './useTokenFiatRate';

const FLIP_SIZE = 52;
const QUIET_WORTH = { variant: TextVariant.BodySm, fontWeight: FontWeight.Medium, numberOfLines: 1 } as const;

type SwapsInputsProps = {
  latestSourceBalance: LatestBalance | undefined;
  fiatToggle: ReturnType<typeof useSwapFiatToggle>;
  isTyping: boolean;
  isDisabled?: boolean;
  isCompact?: boolean;
  onPressAmount(): void;
};

/** The two sides of the trade, with the button that switches them. */
export function SwapsInputs({
  latestSourceBalance,
  fiatToggle,
  isTyping,
  isDisabled = false,
  isCompact,
  onPressAmount,
}: SwapsInputsProps) {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const { navigate } = useNavigation<NavigationReference>();
  const sourceToken = useSelector(selectSourceToken);
  const destToken = useSelector(selectDestToken);
  const sourceAmount = useSelector(selectSourceAmount);
  const currency = useSelector(selectCurrentCurrency);
  const isPrivate = useSelector(selectPrivacyMode);
  const refreshKey = useSelector(selectBridgeBalanceRefreshKey);
  const { activeQuote, isLoading, hasInsufficientBalance } = useBridgeQuoteDataContext();
  const destBalance = useLatestBalance({ ...destToken, refreshKey });
  const sourceBalanceText = useFormattedBalanceWithThreshold(latestSourceBalance?.displayBalance, sourceToken);
  const destBalanceText = useFormattedBalanceWithThreshold(destBalance?.displayBalance, destToken);
  const flip = useFlip();
  const rate = useTokenFiatRate(sourceToken);
  const { isFiatMode, canToggle, text, toggle } = fiatToggle;

  const sourceWorth = rate && formatCurrency(Number(sourceAmount ?? 0) * rate, currency);
  const received = activeQuote?.toTokenAmount;
  const tokens = `${formatAmountWithLocaleSeparators(formatSecondaryTokenAmount(sourceAmount) ?? '0')} ${sourceToken?.symbol ?? ''}`;
  const select = (type: TokenSelectorType) => navigate(RouteNames.BRIDGE.TOKEN_SELECTOR, { type });

  return (
    <View style={tw('gap-1', isDisabled && 'opacity-50')} pointerEvents={isDisabled ? 'none' : 'auto'}>
      <TokenCard
        label={strings('bridge.you_pay')}
        token={sourceToken}
        amount={text}
        prefix={isFiatMode ? getCurrencySymbol(currency) : undefined}
        hasCaret={isTyping}
        hasError={hasInsufficientBalance}
        worth={
          canToggle ? (
            <Touchable
              testID={IDs.FIAT_TOGGLE}
              accessibilityHint={strings('bridge.switch_unit')}
              onPress={toggle}
              drawnSize={20}
              style={tw('shrink flex-row items-center gap-1')}
              pressedStyle={tw('opacity-50')}
            >
              <Text {...QUIET_WORTH} twClassName="shrink">
                {isFiatMode ? tokens : sourceWorth}
              </Text>
              <Icon name="SwapVertical" size="sm" color={IconColor.PrimaryDefault} />
            </Touchable>
          ) : null
        }
        balance={isPrivate ? undefined : sourceBalanceText}
        onPressAmount={onPressAmount}
        onPressToken={() => select(TokenSelectorType.Source)}
        isCompact={isCompact}
        testID={IDs.SOURCE_CARD}
        amountTestID={IDs.SOURCE_AMOUNT}
        tokenTestID={IDs.SOURCE_TOKEN}
      />
      <View style={[tw('z-10 px-4', isEnlarged ? 'items-end' : 'items-center'), ON_THE_SEAM]} pointerEvents="box-none">
        <Touchable
          testID={IDs.FLIP_BUTTON}
          accessibilityLabel={strings('bridge.flip')}
          isDisabled={!flip}
          onPress={() => flip?.()}
          style={[tw('items-center justify-center rounded-full bg-default', !flip && 'opacity-50'), CIRCLE]}
          pressedStyle={tw('bg-muted-pressed')}
        >
          <Icon name="Arrow2Down" size="lg" />
        </Touchable>
      </View>
      <TokenCard
        label={strings('bridge.you_get')}
        token={destToken}
        amount={shortenReceived(received?.amount)}
        isLoading={isLoading}
        worth={
          received?.valueInCurrency ? (
            <Text {...QUIET_WORTH} twClassName="shrink">
              {formatCurrency(received.valueInCurrency, currency)}
            </Text>
          ) : null
        }
        balance={isPrivate ? undefined : destBalanceText}
        onPressToken={() => select(TokenSelectorType.Dest)}
        isCompact={isCompact}
        testID={IDs.DEST_CARD}
        amountTestID={IDs.DEST_AMOUNT}
        tokenTestID={IDs.DEST_TOKEN}
      />
    </View>
  );
}

/**
 * Two decimals are enough from 100 on, and keep the text large. With five, a few dollars in bitcoin would lose a third.
 * The exact minimum is shown below.
 */
const shortenReceived = (amount: string | undefined) =>
  amount && parseAmount(amount, Number(amount) >= 100 ? 2 : Number(amount) < 0.001 ? 8 : 5);

const CIRCLE = { width: FLIP_SIZE, height: FLIP_SIZE };
/** The button overlaps both cards, which may differ in height. */
const ON_THE_SEAM = { marginVertical: -(FLIP_SIZE + 4) / 2 };

/** Undefined while one of the tokens is missing. */
function useFlip(): (() => void) | undefined {
  const dispatch = useDispatch();
  const hasSwapHaptics = useSwapHaptics();
  const sourceToken = useSelector(selectSourceToken);
  const destToken = useSelector(selectDestToken);
  if (!sourceToken || !destToken) return undefined;
  return () => {
    if (hasSwapHaptics) void playImpact('tabChange');
    dispatch(setSourceAmount(undefined));
    dispatch(setSourceToken(destToken));
    dispatch(setDestToken(sourceToken));
    dispatch(setIsDestTokenManuallySet(true));
    // The recipient was chosen for the other chain.
    if (sourceToken.chainId !== destToken.chainId) dispatch(setDestAddress(undefined));
  };
}
