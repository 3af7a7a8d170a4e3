import {
  Button,
  FontWeight,
  HelpText,
  HelpTextSeverity,
  KeyValueRow,
  KeyValueSelect,
  LARGEST_SCALE_IN_BAR,
  Screen,
  SectionDivider,
  SelectButton,
  Slider,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { getPerpsDisplaySymbol, isLimitExecutionOrderType, PERPS_CONSTANTS } from '@nembra/perps-controller';
import { formatPercent } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { AmountFigure, AmountKeyboard, percentAmounts } from '~/components/UI/AmountEntry';
import { RewardsVipBadge } from '~/components/UI/RewardsBadge';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { formatPerpsFiat, formatPerpsFunds, formatPerpsPrice, formatPositionSize } from '~/util/perps';
import type { ActiveAbTests } from '../frame/usePerpsNavigation';
import { usePerpsMarkets } from '../hooks/usePerpsMarkets';
import { type PerpsOrderFees, toShownRates } from '../hooks/usePerpsOrderFees';
import { PerpsMarketInlineHeader } from '../market/PerpsMarketInlineHeader';
import { EditButton } from '../parts/EditButton';
import { PerpsPointsRow } from '../parts/PerpsPointsRow';
import { PerpsOrderSelectorsIDs as ids } from '../testIds';
import { PerpsInfoButton } from '../tooltips/PerpsInfoButton';
import { describeOutcome } from './describeOutcome';
import { FilledAtOnceNote } from './FilledAtOnceNote';
import { OnItsWayNote } from './OnItsWayNote';
import { OrderSheet, type OrderSheetName } from './OrderSheet';
import { getLeverageMarks, writeLeverage } from './PerpsLeverageSheet';
import { usePerpsOrderContext, usePerpsOrderFigures } from './PerpsOrderProvider';
import { listExitPrices, summarizeExits } from './summarizeExits';
import { useEditExits } from './useEditExits';
import { useOrderPayTokens } from './useOrderPayTokens';
import { useLeverageChange, useTradeConsidered } from './useOrderReports';
import { getMissingDollars, usePlaceOrder } from './usePlaceOrder';
import { useSlippageText } from './useSlippageText';

export type PerpsOrderFormBodyProps = {
  hideTPSL?: boolean;
  source?: string;
  transactionActiveAbTests?: ActiveAbTests;
};

/** The order form: amount, leverage, price, take profit and stop loss. */
export function PerpsOrderFormBody({ hideTPSL = false, source, transactionActiveAbTests }: PerpsOrderFormBodyProps) {
  const tw = useTailwind();
  const navigation = useNavigation();
  const { orderForm, setAmount, payToken } = usePerpsOrderContext();
  const figures = usePerpsOrderFigures();
  const { place, payAndPlace, isPlacing, isAnother } = usePlaceOrder({ source, transactionActiveAbTests });
  const close = useCloseScreen();
  const [isTyping, setTyping] = useState(orderForm.amount === '');
  const [inputMethod, setInputMethod] = useState('keypad');
  const [sheet, setSheet] = useState<OrderSheetName>();
  useTradeConsidered(inputMethod);

  const { asset, amount, leverage, direction } = orderForm;
  const market = getPerpsDisplaySymbol(asset);
  const enter = (text: string, method: string) => {
    setAmount(text);
    setInputMethod(method);
  };
  const enterShare = (percent: number) => enter(String(Math.floor((figures.maxAmount * percent) / 100)), 'percentage');
  const canShare = figures.maxAmount > 0;
  const label = direction === 'long' ? 'perps.order.place_long' : 'perps.order.place_short';
  const plainLabel = direction === 'long' ? 'perps.order.long' : 'perps.order.short';
  const missing = getMissingDollars(figures, payToken);
  const submit = async () => {
    // The payment's screen may still cover this one.
    if (await (missing ? payAndPlace() : place())) close();
  };
  const buttonLabel = isAnother
    ? strings('perps.order.place_another')
    : missing
      ? strings('perps.deposit.add_and_trade', { amount: formatPerpsFiat(missing) })
      : figures.isOnlyClosing
        ? strings(plainLabel, { market })
        : strings(label, { market, leverage });

  return (
    <View style={tw('flex-1')}>
      <Screen
        testID={ids.CONTAINER}
        header={<PerpsOrderTitleBar onBack={navigation.goBack} onChooseType={() => setSheet('type')} />}
        footer={
          isTyping ? (
            <View style={tw('-mb-4 gap-3')}>
              <OnItsWayNote symbol={asset} />
              <AmountKeyboard
                value={figures.dollars}
                decimals={2}
                quickAmounts={percentAmounts(canShare ? enterShare : undefined)}
                onChange={({ value }) => enter(value, 'keypad')}
                submitLabel={strings('perps.order.done')}
                submitDisabled={!(Number(amount) > 0)}
                onSubmit={() => setTyping(false)}
              />
            </View>
          ) : (
            <>
              <Obstacle />
              {isPlacing ? null : <OnItsWayNote symbol={asset} />}
              <Button
                isFullWidth
                isDisabled={!figures.canPlace && !missing}
                isLoading={isPlacing}
                onPress={() => void submit()}
                testID={ids.PLACE_BUTTON}
              >
                {Number(amount) > 0 ? buttonLabel : strings('perps.order.enter_amount')}
              </Button>
            </>
          )
        }
      >
        <PerpsOrderAmountDisplay isTyping={isTyping} onPress={() => setTyping(true)} onMax={() => enterShare(100)} />
        <LeverageSection onEdit={() => setSheet('leverage')} />
        <SectionDivider />
        <Choices hideTPSL={hideTPSL} source={source} onOpen={setSheet} />
        <SectionDivider />
        <Summary onSlippage={() => setSheet('slippage')} />
      </Screen>
      {sheet ? <OrderSheet sheet={sheet} onOpen={setSheet} /> : null}
    </View>
  );
}

function PerpsOrderTitleBar({ onBack, onChooseType }: { onBack: () => void; onChooseType: () => void }) {
  const { orderForm } = usePerpsOrderContext();
  const { asset, direction, type } = orderForm;
  const { markets } = usePerpsMarkets();
  const market = markets.find(({ symbol }) => symbol === asset) ?? { symbol: asset };
  const title = direction === 'long' ? 'perps.order.long' : 'perps.order.short';
  return (
    <PerpsMarketInlineHeader
      market={market}
      title={strings(title, { market: getPerpsDisplaySymbol(asset) })}
      onBack={onBack}
      endAccessory={
        <SelectButton
          onPress={onChooseType}
          accessibilityLabel={strings('perps.order.type')}
          textProps={{ maxFontSizeMultiplier: LARGEST_SCALE_IN_BAR }}
          testID={ids.TYPE_BUTTON}
        >
          {strings(isLimitExecutionOrderType(type) ? 'perps.order.limit' : 'perps.order.market')}
        </SelectButton>
      }
    />
  );
}

/** The amount in dollars, its size in coins, and the largest possible amount. */
function PerpsOrderAmountDisplay({
  isTyping,
  onPress,
  onMax,
}: {
  isTyping: boolean;
  onPress: () => void;
  onMax: () => void;
}) {
  const tw = useTailwind();
  const mask = useMask();
  const { orderForm } = usePerpsOrderContext();
  const { size, dollars, maxAmount, szDecimals, obstacles } = usePerpsOrderFigures();
  const isWrong = obstacles.some(({ kind }) => kind === 'amount' || kind === 'margin');
  return (
    <View>
      <Touchable onPress={onPress} accessibilityRole="button" style={tw('rounded-lg')}>
        <AmountFigure
          text={dollars}
          prefix="$"
          hasCaret={isTyping}
          hasError={isWrong && Number(orderForm.amount) > 0}
          testID={ids.AMOUNT}
        />
      </Touchable>
      <View
        style={[tw('min-h-11 flex-row flex-wrap items-center justify-between gap-x-3'), { alignContent: 'center' }]}
      >
        <Text color={TextColor.TextAlternative} testID={ids.SIZE}>
          {`${formatPositionSize(size, szDecimals)} ${getPerpsDisplaySymbol(orderForm.asset)}`}
        </Text>
        <TextButton
          onPress={onMax}
          isDisabled={!(maxAmount > 0)}
          textProps={{ variant: TextVariant.BodySm, color: TextColor.TextAlternative }}
          testID={ids.MAX}
        >
          {strings('perps.order.up_to', { amount: mask(formatPerpsFunds(maxAmount)) })}
        </TextButton>
      </View>
    </View>
  );
}

function LeverageSection({ onEdit }: { onEdit: () => void }) {
  const tw = useTailwind();
  const { orderForm } = usePerpsOrderContext();
  const figures = usePerpsOrderFigures();
  const { maxLeverage, leastLeverage, liquidationPrice, executionPrice, outcome } = figures;
  const changeLeverage = useLeverageChange();
  const { leverage, asset } = orderForm;
  const change = describeOutcome(figures);
  const distance =
    liquidationPrice && executionPrice
      ? (Math.abs(executionPrice - liquidationPrice) / executionPrice) * 100
      : undefined;
  return (
    <View style={tw('gap-2 pb-6 pt-4')}>
      <View style={tw('min-h-11 flex-row items-center justify-between')}>
        <Text variant={TextVariant.HeadingSm} accessibilityRole="header">
          {strings('perps.order.leverage')}
        </Text>
        <View style={tw('flex-row items-center')}>
          <Text variant={TextVariant.HeadingSm}>{writeLeverage(leverage)}</Text>
          <EditButton label={strings('perps.order.edit_leverage')} onPress={onEdit} testID={ids.LEVERAGE_BUTTON} />
        </View>
      </View>
      <Slider
        value={leverage}
        minimumValue={leastLeverage}
        maximumValue={Math.max(maxLeverage, leastLeverage)}
        marks={getLeverageMarks(maxLeverage)}
        showRangeLabels
        formatValue={writeLeverage}
        onDragEnd={(value) => changeLeverage(value, 'slider')}
        isDisabled={maxLeverage <= leastLeverage}
        accessibilityLabel={strings('perps.order.leverage')}
        testID={ids.LEVERAGE_SLIDER}
      />
      {change ? <Text testID={ids.OUTCOME}>{change}</Text> : null}
      {distance === undefined || !outcome ? null : (
        <Text color={TextColor.TextAlternative}>
          {strings(outcome.size > 0 ? 'perps.order.if_it_falls' : 'perps.order.if_it_rises', {
            market: getPerpsDisplaySymbol(asset),
          })}
          <Text fontWeight={FontWeight.Medium}>
            {formatPercent(distance, { minimumFractionDigits: 1, maximumFractionDigits: 1 })}
          </Text>
          {strings('perps.order.then_liquidated')}
        </Text>
      )}
    </View>
  );
}

type ChoicesProps = { hideTPSL: boolean; source?: string; onOpen: (sheet: OrderSheetName) => void };

function Choices({ hideTPSL, source, onOpen }: ChoicesProps) {
  const tw = useTailwind();
  const { orderForm } = usePerpsOrderContext();
  const { executionPrice, hasExits, isFilledAtOnce } = usePerpsOrderFigures();
  const { limitPrice, type } = orderForm;
  const editExits = useEditExits(source);
  const prices = listExitPrices(orderForm);
  return (
    <View style={tw('gap-2 py-3')}>
      {isLimitExecutionOrderType(type) ? (
        <KeyValueSelect
          keyLabel={strings('perps.order.limit_price')}
          value={limitPrice ? formatPerpsPrice(limitPrice) : strings('perps.order.set')}
          onPress={() => onOpen('limitPrice')}
          testID={ids.LIMIT_PRICE}
        />
      ) : null}
      {isFilledAtOnce ? <FilledAtOnceNote /> : null}
      {hideTPSL || !hasExits ? null : (
        <KeyValueSelect
          keyLabel={strings('perps.order.exits')}
          value={<TwoLines first={summarizeExits(orderForm, executionPrice)} second={prices || undefined} />}
          onPress={editExits}
          testID={ids.EXITS}
        />
      )}
      <PayWithRow onPress={() => onOpen('payWith')} />
    </View>
  );
}

/** What pays for the order. It can be changed if the account has a token that can pay. */
function PayWithRow({ onPress }: { onPress: () => void }) {
  const mask = useMask();
  const { payToken } = usePerpsOrderContext();
  const { availableBalance, isBalanceKnown } = usePerpsOrderFigures();
  const { tokens } = useOrderPayTokens();
  const available = isBalanceKnown
    ? strings('perps.order.available', { amount: mask(formatPerpsFunds(availableBalance)) })
    : PERPS_CONSTANTS.FallbackDataDisplay;
  const row = {
    keyLabel: strings('perps.order.pay_with'),
    value: <TwoLines first={payToken?.symbol ?? strings('perps.order.perps_balance')} second={available} />,
    testID: ids.PAY_WITH,
  };
  return tokens.length > 0 ? <KeyValueSelect {...row} onPress={onPress} /> : <KeyValueRow {...row} />;
}

function TwoLines({ first, second }: { first: string; second?: string }) {
  const tw = useTailwind();
  return (
    <View style={tw('shrink items-end')}>
      <Text fontWeight={FontWeight.Medium}>{first}</Text>
      {second ? (
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {second}
        </Text>
      ) : null}
    </View>
  );
}

function Summary({ onSlippage }: { onSlippage: () => void }) {
  const { margin, worth, liquidationPrice, fees } = usePerpsOrderFigures();
  const slippage = useSlippageText();
  const nothing = PERPS_CONSTANTS.FallbackDataDisplay;
  return (
    <View>
      <KeyValueRow
        keyLabel={strings('perps.order.margin')}
        value={worth > 0 ? formatPerpsFiat(margin) : nothing}
        testID={ids.MARGIN}
      />
      <KeyValueRow
        keyLabel={strings('perps.order.liquidation_price')}
        keyEndAccessory={<PerpsInfoButton contentKey="liquidation_price" />}
        value={liquidationPrice ? formatPerpsPrice(liquidationPrice) : nothing}
        testID={ids.LIQUIDATION_PRICE}
      />
      {slippage ? (
        <KeyValueRow
          keyLabel={strings('perps.order.slippage')}
          keyEndAccessory={<PerpsInfoButton contentKey="slippage" />}
          value={slippage}
          valueEndAccessory={
            <EditButton label={strings('perps.slippage.title')} onPress={onSlippage} testID={ids.SLIPPAGE_BUTTON} />
          }
        />
      ) : null}
      <PerpsOrderFeesDisplay fees={fees} isShown={worth > 0} />
      {worth > 0 ? <PerpsPointsRow fees={fees} /> : null}
    </View>
  );
}

function PerpsOrderFeesDisplay({ fees, isShown }: { fees: PerpsOrderFees; isShown: boolean }) {
  const { totalFee, totalFeeRate } = fees;
  const isKnown = isShown && totalFee !== undefined && totalFeeRate !== undefined;
  return (
    <KeyValueRow
      keyLabel={strings('perps.order.fee')}
      keyEndAccessory={
        <>
          <PerpsInfoButton contentKey="fees" fees={toShownRates(fees)} />
          <RewardsVipBadge />
        </>
      }
      valueStartAccessory={
        isKnown ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
            {formatPercent(totalFeeRate * 100, { maximumFractionDigits: 4 })}
          </Text>
        ) : null
      }
      value={isKnown ? formatPerpsFiat(totalFee) : PERPS_CONSTANTS.FallbackDataDisplay}
      testID={ids.FEE}
    />
  );
}

/** The first reason why the order cannot be placed. */
function Obstacle() {
  const { orderForm } = usePerpsOrderContext();
  const { obstacles } = usePerpsOrderFigures();
  const [first] = obstacles;
  if (!first || !(Number(orderForm.amount) > 0)) return null;
  return (
    <HelpText severity={HelpTextSeverity.Danger} showIcon testID={ids.OBSTACLE}>
      {first.message}
    </HelpText>
  );
}
