import {
  Button,
  Figure,
  HelpText,
  HelpTextSeverity,
  Icon,
  KeyValueRow,
  KeyValueSelect,
  Screen,
  SectionDivider,
  SelectButton,
  Slider,
  Text,
  TextColor,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import {
  DECIMAL_PRECISION_CONFIG,
  getPerpsDisplaySymbol,
  ORDER_SLIPPAGE_CONFIG,
  PERPS_CONSTANTS,
  PERPS_EVENT_VALUE,
  type PerpsPosition,
} from '@nembra/perps-controller';
import { formatPercent } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import { AmountFigure, AmountKeyboard } from '~/components/UI/AmountEntry';
import { locale, strings } from '~/locales/i18n';
import { ImpactMoment, playImpact } from '~/util/haptics';
import { getIntlNumberFormatter } from '~/util/intl';
import { useParams } from '~/util/navigation/navUtils';
import { formatPerpsFiat, formatPerpsPrice, formatPnl, formatPositionSize } from '~/util/perps';
import { useLeaveOnSwitch } from '../frame/useLeaveOnSwitch';
import { useMinimumOrderAmount } from '../hooks/useMinimumOrderAmount';
import { usePerpsLineState } from '../hooks/usePerpsConnectionState';
import { usePerpsLivePositions } from '../hooks/usePerpsLiveAccount';
import { usePerpsMarketData } from '../hooks/usePerpsMarketData';
import { type PerpsOrderFees, toShownRates, usePerpsOrderFees } from '../hooks/usePerpsOrderFees';
import { usePerpsLivePrices } from '../hooks/usePerpsPrices';
import { usePerpsTopOfBook } from '../hooks/usePerpsTopOfBook';
import { getMinimumAtWorstPrice, getProspectiveExecutionPrice, isLimitPassed } from '../maths/orderAmounts';
import { FilledAtOnceNote } from '../order/FilledAtOnceNote';
import { PerpsLimitPriceSheet } from '../order/PerpsLimitPriceSheet';
import { PerpsOrderTypeSheet, PLAIN_ORDER_TYPES } from '../order/PerpsOrderTypeSheet';
import { determineMakerStatus, getPositionDirection } from '../orders/orderRules';
import { PerpsPointsRow } from '../parts/PerpsPointsRow';
import { PerpsClosePositionViewSelectorsIDs as ids } from '../testIds';
import { PerpsInfoButton } from '../tooltips/PerpsInfoButton';
import { toPerpsEntryAttribution } from '../trading/derivePerpsTradeAction';
import { readTrader } from '../trading/tradeSteps';
import { usePerpsTrading } from '../trading/usePerpsTrading';
import { getCloseFigures, getPercentToClose } from './closeFigures';

export type ClosePositionParams = {
  position: PerpsPosition;
  /** The initial share of the position in percent, 100 by default. */
  initialPercent?: number;
  source?: string;
  buttonClicked?: string;
  buttonLocation?: string;
};

const MARKS = [25, 50, 75];

/** Closes a position or a part of it. */
export function PerpsClosePositionView() {
  useLeaveOnSwitch();
  const { position: given, initialPercent = 100, source } = useParams<ClosePositionParams>();
  const { positions, isInitialLoading } = usePerpsLivePositions({ throttleMs: 500 });
  const live = positions.find(({ symbol }) => symbol === given.symbol);
  const isGone = !live && !isInitialLoading;
  return <CloseForm position={live ?? given} isGone={isGone} initialPercent={initialPercent} source={source} />;
}

function CloseForm({
  position,
  isGone,
  initialPercent,
  source,
}: {
  position: PerpsPosition;
  isGone: boolean;
  initialPercent: number;
  source?: string;
}) {
  const tw = useTailwind();
  const navigation = useNavigation();
  const { closePosition } = usePerpsTrading();
  // Remembered, since another account selected just before the press may have a position in the same market.
  const [trader] = useState(readTrader);
  const { symbol } = position;
  const [percent, setPercent] = useState(initialPercent);
  const [inputMethod, setInputMethod] = useState<string>(PERPS_EVENT_VALUE.INPUT_METHOD.SLIDER);
  /** The amount in dollars while the keypad is open. */
  const [typed, setTyped] = useState<string>();
  const [type, setType] = useState<'market' | 'limit'>('market');
  const [limitPrice, setLimitPrice] = useState('');
  const [sheet, setSheet] = useState<'type' | 'limitPrice'>();
  const isConfirmed = useRef(false);

  const { isLive } = usePerpsLineState();
  const live = Number(usePerpsLivePrices({ symbols: [symbol], throttleMs: 500 })[symbol]?.price);
  const marketPrice = isLive && live > 0 ? live : undefined;
  const top = usePerpsTopOfBook({ symbol });
  const { marketData, isLoading: isMarketLoading } = usePerpsMarketData({ asset: symbol, isHeld: true });
  const { minimumOrderAmount } = useMinimumOrderAmount({ asset: symbol });
  const szDecimals = marketData?.szDecimals ?? DECIMAL_PRECISION_CONFIG.FallbackSizeDecimals;
  const isLong = getPositionDirection(position.size) !== 'short';
  const isLimit = type === 'limit';
  // Closing a long position sells, like a short order.
  const direction = isLong ? 'short' : 'long';
  const offered = isLimit && Number(isLong ? top?.bestBid : top?.bestAsk);
  const prices = { type, direction, limitPrice, marketPrice: offered || live || 0 } as const;
  const price = getProspectiveExecutionPrice(prices) || Number(position.entryPrice);
  const figures = getCloseFigures({ position, percent, price, szDecimals });
  const isMaker = determineMakerStatus({
    orderType: type,
    limitPrice,
    direction,
    symbol,
    bestAsk: Number(top?.bestAsk) || undefined,
    bestBid: Number(top?.bestBid) || undefined,
  });
  const fees = usePerpsOrderFees({ symbol, orderType: type, isMaker, amount: figures.worth, isClosing: true });
  const { DefaultLimitSlippageBps, DefaultMarketSlippageBps } = ORDER_SLIPPAGE_CONFIG;
  const slippageBps = isLimit ? DefaultLimitSlippageBps : DefaultMarketSlippageBps;
  const minimum = getMinimumAtWorstPrice({ minimumOrderAmount, type, direction, slippageBps });
  const obstacle = findObstacle();
  const canClose = obstacle === undefined && (figures.isWhole || marketData !== null);

  function findObstacle(): string | undefined {
    if (isGone) return strings('perps.errors.positionNotFound');
    if (marketPrice === undefined) return strings('perps.order.validation.no_price');
    if (isLimit && !limitPrice) return strings('perps.order.validation.limit_price_required');
    if (figures.isWhole) return undefined;
    if (!marketData) return isMarketLoading ? undefined : strings('perps.order.validation.no_rules');
    if (figures.worth >= minimum) return undefined;
    return strings('perps.close_position.minimum', { amount: formatPerpsFiat(minimum) });
  }

  const slide = (value: number) => {
    setTyped(undefined);
    setPercent(value);
    setInputMethod(PERPS_EVENT_VALUE.INPUT_METHOD.SLIDER);
  };
  const enter = (dollars: string) => {
    const whole = getCloseFigures({ position, percent: 100, price, szDecimals });
    setTyped(dollars);
    setPercent(getPercentToClose(Number(dollars), whole.worth));
    setInputMethod('keypad');
  };

  const confirm = () => {
    if (isConfirmed.current || !canClose) return;
    isConfirmed.current = true;
    void playImpact(ImpactMoment.PrimaryCTA);
    navigation.goBack();
    const request = {
      position,
      size: figures.isWhole ? '' : figures.size,
      orderType: type,
      ...(isLimit && { limitPrice }),
      marketPrice,
      slippage: {
        ...(!figures.isWhole && { usdAmount: figures.worth.toFixed(2) }),
        priceAtCalculation: price,
        maxSlippageBps: slippageBps,
      },
      trackingData: {
        totalFee: fees.totalFee,
        marketPrice,
        receivedAmount: figures.receives(fees.totalFee ?? 0),
        realizedPnl: (Number(position.unrealizedPnl) * percent) / 100,
        nembraFeeRate: fees.nembraFeeRate,
        nembraFee: fees.nembraFee,
        feeDiscountPercentage: fees.feeDiscountPercentage,
        estimatedPoints: fees.estimatedPoints,
        vipDiscount: fees.feeDiscountPercentage,
        inputMethod,
        source,
        ...toPerpsEntryAttribution({ source }),
        ...(fees.protocolFeeRate !== undefined && { hlFeeRate: fees.protocolFeeRate }),
      },
    };
    void closePosition(request, { trader });
  };

  const worth = formatPerpsFiat(figures.worth, CENTS);
  const market = getPerpsDisplaySymbol(symbol);
  const side = strings(isLong ? 'perps.market.long_lowercase' : 'perps.market.short_lowercase');
  return (
    <View style={tw('flex-1')}>
      <Screen
        title={strings('perps.close_position.title', { market, side })}
        onBack={navigation.goBack}
        headerEndAccessory={
          <SelectButton onPress={() => setSheet('type')} accessibilityLabel={strings('perps.order.type')}>
            {strings(isLimit ? 'perps.order.limit' : 'perps.order.market')}
          </SelectButton>
        }
        testID={ids.CONTAINER}
        footer={
          typed === undefined ? (
            <>
              {obstacle ? (
                <HelpText severity={HelpTextSeverity.Danger} showIcon>
                  {obstacle}
                </HelpText>
              ) : null}
              <Button isFullWidth isDisabled={!canClose} onPress={confirm} testID={ids.CONFIRM_BUTTON}>
                {figures.isWhole
                  ? strings('perps.close_position.close_all')
                  : strings('perps.close_position.close_part', { percent: formatShare(percent) })}
              </Button>
            </>
          ) : (
            <View style={tw('-mb-4')}>
              <AmountKeyboard
                value={typed}
                decimals={2}
                onChange={({ value }) => enter(value)}
                submitLabel={strings('perps.order.done')}
                submitDisabled={!(percent > 0)}
                onSubmit={() => setTyped(undefined)}
              />
            </View>
          )
        }
      >
        <View style={tw('gap-4 pb-6')}>
          {typed === undefined ? (
            <Touchable
              onPress={() => enter('')}
              isDisabled={marketPrice === undefined}
              accessibilityLabel={`${worth}, ${strings('pay.edit_amount')}`}
              style={tw('flex-row items-center gap-3 rounded-lg')}
              testID={ids.AMOUNT}
            >
              <View style={tw('shrink')}>
                <Figure amount={worth} />
              </View>
              <Icon name="Edit" color="primary-default" />
            </Touchable>
          ) : (
            <AmountFigure text={typed} prefix="$" />
          )}
          <Text color={TextColor.TextAlternative}>
            {strings('perps.close_position.amount', {
              size: `${formatPositionSize(figures.size, szDecimals)} ${market}`,
            })}
          </Text>
          <Slider
            value={percent}
            minimumValue={1}
            maximumValue={100}
            marks={MARKS.map((value) => ({ value, label: formatPercent(value) }))}
            showRangeLabels
            formatValue={formatPercent}
            onValueChange={slide}
            accessibilityLabel={strings('perps.close_position.title', { market, side })}
            testID={ids.SLIDER}
          />
        </View>
        <SectionDivider />
        {isLimit ? (
          <KeyValueSelect
            keyLabel={strings('perps.close_position.limit_price')}
            value={limitPrice ? formatPerpsPrice(limitPrice) : strings('perps.order.set')}
            onPress={() => setSheet('limitPrice')}
            testID={ids.LIMIT_PRICE}
          />
        ) : null}
        {isLimitPassed(prices) ? <FilledAtOnceNote /> : null}
        <PerpsCloseSummary pnl={figures.pnl} fees={fees} receives={figures.receives(fees.totalFee ?? 0)} />
      </Screen>
      {sheet === 'type' ? (
        <PerpsOrderTypeSheet
          types={PLAIN_ORDER_TYPES}
          type={type}
          onChoose={setType}
          onClose={() => setSheet(undefined)}
        />
      ) : null}
      {sheet === 'limitPrice' ? (
        <PerpsLimitPriceSheet
          asset={symbol}
          direction={direction}
          limitPrice={limitPrice}
          marketPrice={marketPrice}
          szDecimals={marketData?.szDecimals}
          onConfirm={setLimitPrice}
          onClose={() => setSheet(undefined)}
        />
      ) : null}
    </View>
  );
}

const formatShare = (percent: number) =>
  getIntlNumberFormatter(locale, { maximumSignificantDigits: 3 }).format(percent);

const CENTS = { minimumDecimals: 2, maximumDecimals: 2, stripTrailingZeros: false, ranges: [] };

/** The expected profit, fees and payout of a close. */
export function PerpsCloseSummary({ pnl, fees, receives }: { pnl: number; fees: PerpsOrderFees; receives: number }) {
  const isKnown = fees.totalFee !== undefined;
  return (
    <View testID={ids.SUMMARY}>
      <KeyValueRow
        keyLabel={strings('perps.close_position.pnl')}
        keyEndAccessory={<PerpsInfoButton contentKey="estimated_pnl" />}
        value={formatPnl(pnl)}
        valueTextProps={{ color: pnl < 0 ? TextColor.ErrorDefault : TextColor.SuccessDefault }}
      />
      <KeyValueRow
        keyLabel={strings('perps.close_position.fee')}
        keyEndAccessory={<PerpsInfoButton contentKey="closing_fees" fees={toShownRates(fees)} />}
        value={isKnown ? formatPerpsFiat(fees.totalFee ?? 0) : PERPS_CONSTANTS.FallbackDataDisplay}
      />
      <PerpsPointsRow fees={fees} />
      <KeyValueRow
        keyLabel={strings('perps.close_position.you_receive')}
        keyEndAccessory={<PerpsInfoButton contentKey="close_position_you_receive" />}
        value={isKnown ? formatPerpsFiat(receives) : PERPS_CONSTANTS.FallbackDataDisplay}
        testID={ids.RECEIVE}
      />
    </View>
  );
}
