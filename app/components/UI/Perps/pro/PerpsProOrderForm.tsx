import {
  BannerAlert,
  Button,
  SegmentedControl,
  Slider,
  Switch,
  Text,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import {
  getPerpsDisplaySymbol,
  isLimitExecutionOrderType,
  isTriggerOrderType,
  PERPS_CONSTANTS,
  PERPS_EVENT_VALUE,
} from '@nembra/perps-controller';
import { formatPercent } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { useMask } from '~/hooks/useMask';
import { strings } from '~/locales/i18n';
import { formatPerpsFiat, formatPerpsFunds, formatPerpsPrice, formatPositionSize } from '~/util/perps';
import { toShownRates } from '../hooks/usePerpsOrderFees';
import { canonicalizeOrderPrice } from '../maths/orderAmounts';
import { describeOutcome } from '../order/describeOutcome';
import { OnItsWayNote } from '../order/OnItsWayNote';
import { OrderSheet, type OrderSheetName } from '../order/OrderSheet';
import { writeLeverage } from '../order/PerpsLeverageSheet';
import { usePerpsOrderContext, usePerpsOrderFigures } from '../order/PerpsOrderProvider';
import { ALL_ORDER_TYPES, writeOrderType } from '../order/PerpsOrderTypeSheet';
import { summarizeExits } from '../order/summarizeExits';
import { useEditExits } from '../order/useEditExits';
import { useTradeConsidered } from '../order/useOrderReports';
import { getMissingDollars, usePlaceOrder } from '../order/usePlaceOrder';
import { useSlippageText } from '../order/useSlippageText';
import { EditButton } from '../parts/EditButton';
import { PerpsProOrderFormSelectorsIDs as ids } from '../testIds';
import { PerpsInfoButton } from '../tooltips/PerpsInfoButton';
import { usePerpsTradeEntry } from '../trading/usePerpsTrading';
import { getBlockingNotices } from './orderNotices';
import { PerpsMarginModeBottomSheet } from './PerpsMarginModeBottomSheet';
import { PerpsProModalPortal } from './PerpsProModalPortal';
import { ProField } from './ProField';
import { ProSelect } from './ProSelect';
import { SizeField } from './SizeField';

const PRICE_DECIMALS = 8;
const SOURCE = PERPS_EVENT_VALUE.SOURCE.PERP_ASSET_SCREEN;

/** The order form of the pro view, in a narrow column and with all order types. */
export function PerpsProOrderForm() {
  const tw = useTailwind();
  const context = usePerpsOrderContext();
  const { orderForm, setDirection, setReduceOnly, commitLimitPrice, commitTriggerPrice } = context;
  const { szDecimals, hasExits, executionPrice } = usePerpsOrderFigures();
  const editExits = useEditExits(SOURCE);
  const [sheet, setSheet] = useState<OrderSheetName | 'marginMode'>();
  useTradeConsidered('keyboard');

  const { direction, type, leverage, reduceOnly, limitPrice, triggerPrice } = orderForm;
  const closeSheet = () => setSheet(undefined);

  return (
    <View style={tw('gap-2')} testID={ids.CONTAINER}>
      <SegmentedControl
        options={[
          { value: 'long', label: strings('perps.trade.long'), testID: `${ids.DIRECTION}long` },
          { value: 'short', label: strings('perps.trade.short'), testID: `${ids.DIRECTION}short` },
        ]}
        value={direction}
        onChange={setDirection}
        size="lg"
      />
      <View style={tw('flex-row gap-2')}>
        <ProSelect
          label={strings('perps.position.isolated_margin')}
          onPress={() => setSheet('marginMode')}
          testID={ids.MARGIN_MODE}
        />
        <ProSelect
          label={writeLeverage(leverage)}
          accessibilityLabel={strings('perps.order.edit_leverage')}
          onPress={reduceOnly ? undefined : () => setSheet('leverage')}
          testID={ids.LEVERAGE}
        />
      </View>
      <View style={tw('flex-row')}>
        <ProSelect label={writeOrderType(type)} onPress={() => setSheet('type')} testID={ids.TYPE} />
      </View>
      {isTriggerOrderType(type) ? (
        <ProField
          label={strings('perps.order.trigger_price')}
          value={canonicalizeOrderPrice(triggerPrice, szDecimals) ?? ''}
          decimals={PRICE_DECIMALS}
          onChange={commitTriggerPrice}
          endAccessory="USD"
          testID={ids.TRIGGER_PRICE}
        />
      ) : null}
      {isLimitExecutionOrderType(type) ? (
        <ProField
          label={strings('perps.order.limit_price')}
          value={canonicalizeOrderPrice(limitPrice, szDecimals) ?? ''}
          decimals={PRICE_DECIMALS}
          onChange={commitLimitPrice}
          endAccessory="USD"
          testID={ids.LIMIT_PRICE}
        />
      ) : null}
      <SizeField />
      <Notices />
      <ShareOfAvailable />
      <View style={tw('min-h-11 justify-center')}>
        <Switch
          label={strings('perps.pro.reduce_only')}
          isOn={reduceOnly}
          onValueChange={setReduceOnly}
          testID={ids.REDUCE_ONLY}
        />
      </View>
      {hasExits ? (
        <View style={tw('flex-row')}>
          <ProSelect
            label={
              orderForm.takeProfitPrice || orderForm.stopLossPrice
                ? summarizeExits(orderForm, executionPrice)
                : strings('perps.order.exits')
            }
            onPress={editExits}
            testID={ids.EXITS}
          />
        </View>
      ) : null}
      <Summary onSlippage={() => setSheet('slippage')} />
      {sheet ? (
        <PerpsProModalPortal onRequestClose={closeSheet}>
          {sheet === 'marginMode' ? (
            <PerpsMarginModeBottomSheet onClose={closeSheet} />
          ) : (
            <OrderSheet sheet={sheet} onOpen={setSheet} types={ALL_ORDER_TYPES} />
          )}
        </PerpsProModalPortal>
      ) : null}
    </View>
  );
}

/** The button that places the order. It stays outside the scroll view. */
export function PlaceProOrder() {
  const { orderForm, startAnew } = usePerpsOrderContext();
  const figures = usePerpsOrderFigures();
  const enter = usePerpsTradeEntry();
  const { place, payAndPlace, isPlacing, isAnother } = usePlaceOrder({ source: SOURCE, hasReduceOnlySwitch: true });
  const { asset, direction } = orderForm;
  const { size, szDecimals, canPlace } = figures;
  const missing = getMissingDollars(figures);
  const hasSize = Number(size) > 0;
  const submit = () =>
    enter(PERPS_EVENT_VALUE.SOURCE.TRADE_ACTION, async () => {
      if (await (missing ? payAndPlace() : place())) startAnew();
    });
  const label = strings(direction === 'long' ? 'perps.order.long' : 'perps.order.short', {
    market: `${formatPositionSize(size, szDecimals)} ${getPerpsDisplaySymbol(asset)}`,
  });
  const buttonLabel = isAnother
    ? strings('perps.order.place_another')
    : missing
      ? strings('perps.deposit.add_and_trade', { amount: formatPerpsFiat(missing) })
      : label;
  return (
    <>
      {isPlacing ? null : <OnItsWayNote symbol={asset} />}
      <Button
        isFullWidth
        isDisabled={!canPlace && !missing}
        isLoading={isPlacing}
        onPress={() => void submit()}
        testID={ids.PLACE_BUTTON}
      >
        {hasSize ? buttonLabel : strings('perps.pro.enter_size')}
      </Button>
    </>
  );
}

/** Sets the size to a share of the available balance, or of the position to reduce. */
function ShareOfAvailable() {
  const tw = useTailwind();
  const mask = useMask();
  const { orderForm, setAmount, setCoins } = usePerpsOrderContext();
  const { maxAmount, position, size, worth, szDecimals, availableBalance, isBalanceKnown, executionPrice } =
    usePerpsOrderFigures();
  const held = orderForm.reduceOnly ? new BigNumber(position?.size ?? 0).abs() : undefined;
  const [part, whole] = held ? [Number(size), held.toNumber()] : [worth, maxAmount];
  const percent = whole > 0 ? Math.min(100, Math.round((part / whole) * 100)) : 0;
  const [dragged, setDragged] = useState<number>();
  const take = (share: number) => {
    setDragged(undefined);
    if (!held) return setAmount(share > 0 ? String(Math.floor((maxAmount * share) / 100)) : '');
    const coins = held.times(share).div(100).decimalPlaces(szDecimals, BigNumber.ROUND_DOWN);
    setCoins(coins.isZero() ? '' : coins.toFixed(), coins.times(executionPrice).toFixed(2));
  };
  const available = isBalanceKnown ? mask(formatPerpsFunds(availableBalance)) : PERPS_CONSTANTS.FallbackDataDisplay;
  return (
    <View>
      <Slider
        value={percent}
        minimumValue={0}
        maximumValue={100}
        onValueChange={setDragged}
        onDragEnd={take}
        isDisabled={!(whole > 0)}
        formatValue={formatPercent}
        accessibilityLabel={strings(held ? 'perps.pro.share_of_position' : 'perps.pro.share_of_available', {
          percent,
        })}
        testID={ids.SHARE}
      />
      <View style={tw('flex-row flex-wrap justify-between gap-x-2')}>
        <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
          {strings(held ? 'perps.pro.share_of_position' : 'perps.pro.share_of_available', {
            percent: dragged ?? percent,
          })}
        </Text>
        <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
          {held ? mask(formatPositionSize(held.toNumber(), szDecimals)) : available}
        </Text>
      </View>
    </View>
  );
}

function Summary({ onSlippage }: { onSlippage: () => void }) {
  const tw = useTailwind();
  const { margin, worth, liquidationPrice, fees, outcome } = usePerpsOrderFigures();
  const slippage = useSlippageText();
  const nothing = PERPS_CONSTANTS.FallbackDataDisplay;
  return (
    <View style={tw('py-1')}>
      <SummaryRow label={strings('perps.order.margin')} testID={ids.MARGIN}>
        {outcome ? formatPerpsFiat(margin) : nothing}
      </SummaryRow>
      <SummaryRow label={strings('perps.order.liquidation_price')} testID={ids.LIQUIDATION_PRICE}>
        {liquidationPrice ? formatPerpsPrice(liquidationPrice) : nothing}
      </SummaryRow>
      {slippage ? (
        <SummaryRow
          label={strings('perps.order.slippage')}
          endAccessory={
            <EditButton
              label={strings('perps.slippage.title')}
              onPress={onSlippage}
              testID={ids.SUMMARY_SLIPPAGE_BUTTON}
            />
          }
        >
          {slippage}
        </SummaryRow>
      ) : null}
      <SummaryRow
        label={strings('perps.order.fee')}
        info={<PerpsInfoButton contentKey="fees" fees={toShownRates(fees)} />}
        testID={ids.FEE}
      >
        {worth > 0 && fees.totalFee !== undefined ? formatPerpsFiat(fees.totalFee) : nothing}
      </SummaryRow>
    </View>
  );
}

function SummaryRow({
  label,
  info,
  endAccessory,
  children,
  testID,
}: {
  label: string;
  info?: ReactNode;
  endAccessory?: ReactNode;
  children: string;
  testID?: string;
}) {
  const tw = useTailwind();
  return (
    <View
      style={[tw('min-h-8 flex-row flex-wrap items-center justify-between gap-x-2'), { alignContent: 'center' }]}
      testID={testID}
    >
      <View style={tw('shrink flex-row items-center gap-1')}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} style={tw('shrink')}>
          {label}
        </Text>
        {info}
      </View>
      <View style={tw('ml-auto shrink flex-row items-center')}>
        <Text variant={TextVariant.BodySm} fontWeight="medium" style={tw('shrink text-right')}>
          {children}
        </Text>
        {endAccessory}
      </View>
    </View>
  );
}

function Notices() {
  const tw = useTailwind();
  const { orderForm } = usePerpsOrderContext();
  const figures = usePerpsOrderFigures();
  const { obstacles, size, isFilledAtOnce } = figures;
  const facts = [isFilledAtOnce && strings('perps.order.filled_at_once'), describeOutcome(figures)].filter(Boolean);
  // An empty form does not show errors for missing values.
  const isEmpty = !(Number(size) > 0) && !orderForm.reduceOnly;
  if (isEmpty) return null;
  return (
    <View style={tw('gap-2')}>
      {facts.length > 0 ? (
        <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative} testID={ids.OUTCOME}>
          {facts.join(' ')}
        </Text>
      ) : null}
      {getBlockingNotices(obstacles).map(({ id, variant, message }) =>
        variant === 'banner' ? (
          <BannerAlert key={id} severity="warning" description={message} testID={`${ids.NOTICE}-${id}`} />
        ) : (
          <Text key={id} variant={TextVariant.BodyXs} color={TextColor.ErrorDefault} testID={`${ids.NOTICE}-${id}`}>
            {message}
          </Text>
        ),
      )}
    </View>
  );
}
