import {
  Button,
  FontWeight,
  HelpText,
  HelpTextSeverity,
  KeyValueRow,
  KeyValueRowVariant,
  Screen,
  SectionHeader,
  Text,
  TextButton,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import {
  PERPS_CONSTANTS,
  PERPS_EVENT_VALUE,
  type PerpsPosition,
  type PerpsTrackingData,
} from '@nembra/perps-controller';
import { formatPercent } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { type Ref, useRef, useState } from 'react';
import { View } from 'react-native';
import { Keypad, QuickAmounts } from '~/components/UI/AmountEntry';
import { locale, strings } from '~/locales/i18n';
import { withCurrencySign, withDecimalMark } from '~/util/amounts';
import { ImpactMoment, playImpact } from '~/util/haptics';
import { useParams } from '~/util/navigation/navUtils';
import { formatPerpsFiat, formatPerpsPrice } from '~/util/perps';
import { useLeaveOnSwitch } from '../frame/useLeaveOnSwitch';
import { usePerpsLineState } from '../hooks/usePerpsConnectionState';
import { usePerpsMarketData } from '../hooks/usePerpsMarketData';
import { usePerpsLivePrices } from '../hooks/usePerpsPrices';
import { getProspectiveExecutionPrice } from '../maths/orderAmounts';
import {
  calculateExpectedPnl,
  formatRoEPercentageDisplay,
  getPerpsOrderTpSlWarnings,
  hasTPSLValuesChanged,
} from '../maths/tpsl';
import { describeExits } from '../order/useOrderFigures';
import { PerpsTPSLViewSelectorsIDs as ids } from '../testIds';
import { PerpsInfoButton } from '../tooltips/PerpsInfoButton';
import { toPerpsEntryAttribution } from '../trading/derivePerpsTradeAction';
import { useActiveSection } from './useActiveSection';
import { type ExitForm, type ExitKind, useTpslForm } from './useTpslForm';

export type TPSLParams = {
  asset: string;
  direction: 'long' | 'short';
  leverage: number;
  /** In coins. */
  size: string;
  /** The position's entry price. */
  entryPrice?: number;
  /** The limit price of a new order. Without one it is filled at the market price. */
  limitPrice?: string;
  liquidationPrice?: number;
  initialTakeProfitPrice?: string;
  initialStopLossPrice?: string;
  /** The position to protect. Absent for a new order. */
  position?: PerpsPosition;
  source?: string;
  /** Called after the screen has closed. An absent price removes that exit. */
  onConfirm: (
    position: PerpsPosition | undefined,
    takeProfitPrice: string | undefined,
    stopLossPrice: string | undefined,
    trackingData: PerpsTrackingData,
  ) => Promise<unknown>;
};

type Field = `${ExitKind}${'Price' | 'Percentage'}`;

const PRESETS = { takeProfit: [10, 25, 50, 100], stopLoss: [-5, -10, -25, -50] } as const;
const { POSITION_SCREEN, TRADE_SCREEN } = PERPS_EVENT_VALUE.RISK_MANAGEMENT_SOURCE;

/** Sets take profit and stop loss, by price or by return in percent. */
export function PerpsTPSLView() {
  useLeaveOnSwitch();
  const tw = useTailwind();
  const navigation = useNavigation();
  const params = useParams<TPSLParams>();
  const { asset, direction, leverage, position, limitPrice, liquidationPrice, size } = params;
  const { marketData } = usePerpsMarketData({ asset, isHeld: position !== undefined });
  const { isLive } = usePerpsLineState();
  const live = Number(usePerpsLivePrices({ symbols: [asset], throttleMs: 500 })[asset]?.price);
  const currentPrice = isLive && live > 0 ? live : undefined;
  const type = limitPrice ? 'limit' : 'market';
  const expected = getProspectiveExecutionPrice({ type, direction, limitPrice, marketPrice: currentPrice ?? 0 });
  const entryPrice = params.entryPrice ?? (expected || undefined);
  const [field, setField] = useState<Field>();
  const isLeaving = useRef(false);
  const { scrollRef, sectionRef, scrollProps } = useActiveSection(field && kindOf(field));
  const basis = { currentPrice: live || undefined, direction, leverage, entryPrice };
  const { form, changePrice, changePercentage, choosePreset, clear } = useTpslForm({
    initialTakeProfitPrice: params.initialTakeProfitPrice,
    initialStopLossPrice: params.initialStopLossPrice,
    isEditingPosition: position !== undefined,
    basis,
    szDecimals: marketData?.szDecimals,
  });

  const { takeProfit, stopLoss } = form;
  const hasSeveral = position !== undefined && Math.max(position.takeProfitCount, position.stopLossCount) > 1;
  const hasChanged = hasTPSLValuesChanged(
    [takeProfit.price, stopLoss.price],
    [params.initialTakeProfitPrice, params.initialStopLossPrice],
  );
  const warnings = getPerpsOrderTpSlWarnings({
    orderType: type,
    limitPrice,
    direction,
    takeProfitPrice: takeProfit.price,
    stopLossPrice: stopLoss.price,
    liquidationPrice,
    marketPrice: currentPrice,
  });
  const canConfirm = hasChanged && describeExits(warnings, direction).length === 0 && currentPrice !== undefined;
  const errors = {
    takeProfit: describeExits(
      { ...warnings, doesStopLossRiskLiquidation: false, isStopLossPriceInvalid: false },
      direction,
    )[0],
    stopLoss: describeExits({ ...warnings, isTakeProfitPriceInvalid: false }, direction)[0],
  };

  const enter = (text: string) => {
    if (field === 'takeProfitPrice') changePrice('takeProfit', text);
    if (field === 'stopLossPrice') changePrice('stopLoss', text);
    if (field === 'takeProfitPercentage') changePercentage('takeProfit', text);
    // A stop loss is always a loss, so the first digit above 0 adds the minus sign.
    const trimmed = text.trim();
    const isFirstFigure = /^(0\.0*)?[1-9]$/.test(trimmed);
    if (field === 'stopLossPercentage') changePercentage('stopLoss', isFirstFigure ? `-${trimmed}` : trimmed);
  };

  const confirm = () => {
    if (!canConfirm || isLeaving.current) return;
    isLeaving.current = true;
    void playImpact(ImpactMoment.PrimaryCTA);
    const source = position ? POSITION_SCREEN : TRADE_SCREEN;
    const read = ({ percentage }: ExitForm) => (percentage ? Number.parseFloat(percentage) : undefined);
    const trackingData = {
      direction,
      source,
      ...toPerpsEntryAttribution({ source }),
      positionSize: Math.abs(Number(position?.size ?? 0)),
      takeProfitPercentage: read(takeProfit),
      stopLossPercentage: read(stopLoss),
      isEditingExistingPosition: position !== undefined,
      entryPrice,
    };
    navigation.goBack();
    void params.onConfirm(position, takeProfit.price || undefined, stopLoss.price || undefined, trackingData);
  };

  const drawSection = (kind: ExitKind) => {
    const exit = form[kind];
    return (
      <ExitSection
        kind={kind}
        ref={field && kindOf(field) === kind ? sectionRef : undefined}
        exit={exit}
        field={field}
        error={exit.price ? errors[kind] : undefined}
        expected={calculateExpectedPnl({ price: exit.price, entryPrice, size: Number(size), direction })}
        onField={(next) => setField(next === field ? undefined : next)}
        onPreset={(roe) => choosePreset(kind, roe)}
        onClear={() => clear(kind)}
      />
    );
  };
  const typed = field && (field.endsWith('Price') ? form[kindOf(field)].price : form[kindOf(field)].percentage);

  return (
    <Screen
      title={strings('perps.tpsl.title')}
      headerEndAccessory={hasSeveral ? <PerpsInfoButton contentKey="tpsl_count_warning" /> : null}
      onBack={navigation.goBack}
      testID={ids.CONTAINER}
      scrollRef={scrollRef}
      scrollProps={scrollProps}
      footer={
        <>
          {field && typed !== undefined ? (
            <Keypad value={typed} decimals={field.endsWith('Price') ? 8 : 2} onChange={({ value }) => enter(value)} />
          ) : null}
          <Button isFullWidth isDisabled={!canConfirm} onPress={confirm} testID={ids.CONFIRM_BUTTON}>
            {strings(position ? 'perps.tpsl.update' : 'perps.tpsl.set')}
          </Button>
        </>
      }
    >
      <View style={tw('gap-4')}>
        <View>
          <Fact label={strings('perps.tpsl.current_price')} price={live} />
          {params.entryPrice ? <Fact label={strings('perps.tpsl.entry_price')} price={params.entryPrice} /> : null}
          {limitPrice ? <Fact label={strings('perps.order.limit_price')} price={Number(limitPrice)} /> : null}
          {liquidationPrice ? <Fact label={strings('perps.tpsl.liquidation_price')} price={liquidationPrice} /> : null}
        </View>
        {drawSection('takeProfit')}
        {drawSection('stopLoss')}
      </View>
    </Screen>
  );
}

const kindOf = (field: Field): ExitKind => (field.startsWith('takeProfit') ? 'takeProfit' : 'stopLoss');

const Fact = ({ label, price }: { label: string; price: number }) => (
  <KeyValueRow
    variant={KeyValueRowVariant.Input}
    keyLabel={label}
    value={price > 0 ? formatPerpsPrice(price) : PERPS_CONSTANTS.FallbackPriceDisplay}
  />
);

function ExitSection({
  kind,
  ref,
  exit: { price, percentage, preset },
  field,
  error,
  expected,
  onField,
  onPreset,
  onClear,
}: {
  kind: ExitKind;
  ref?: Ref<View>;
  exit: ExitForm;
  field: Field | undefined;
  error?: string;
  expected?: number;
  onField: (field: Field) => void;
  onPreset: (roe: number) => void;
  onClear: () => void;
}) {
  const tw = useTailwind();
  const isProfit = kind === 'takeProfit';
  const title = strings(isProfit ? 'perps.tpsl.take_profit' : 'perps.tpsl.stop_loss');
  const [priceField, percentageField] = [`${kind}Price`, `${kind}Percentage`] as const;
  const gain = strings(isProfit ? 'perps.tpsl.gain' : 'perps.tpsl.loss');
  const shownPercentage = formatRoEPercentageDisplay(percentage, field === percentageField);
  return (
    <View ref={ref} collapsable={false} style={tw('gap-3')}>
      <SectionHeader
        title={title}
        endAccessory={
          price ? (
            <TextButton onPress={onClear} accessibilityLabel={`${title}, ${strings('perps.tpsl.clear')}`}>
              {strings('perps.tpsl.clear')}
            </TextButton>
          ) : null
        }
      />
      <QuickAmounts
        amounts={PRESETS[kind].map((roe) => ({
          label: `${roe > 0 ? '+' : '-'}${formatPercent(Math.abs(roe))}`,
          isSelected: roe === preset,
          onPress: () => onPreset(roe),
          testID: `${ids.PRESET}${roe}`,
        }))}
      />
      <View style={tw('flex-row gap-3')}>
        <EntryField
          label={strings('perps.tpsl.price')}
          text={price && withCurrencySign(withDecimalMark(locale, price))}
          isActive={field === priceField}
          onPress={() => onField(priceField)}
          testID={`${ids.FIELD}${priceField}`}
        />
        <EntryField
          label={`${gain}, ${strings('perps.tpsl.of_margin')}`}
          text={shownPercentage && withDecimalMark(locale, shownPercentage)}
          isActive={field === percentageField}
          onPress={() => onField(percentageField)}
          testID={`${ids.FIELD}${percentageField}`}
        />
      </View>
      <SectionHelpText
        errorMessage={error}
        expectedMessage={describeExpected(expected)}
        testID={`${ids.HELP}${kind}`}
      />
    </View>
  );
}

function describeExpected(dollars: number | undefined): string | undefined {
  if (dollars === undefined) return undefined;
  const amount = formatPerpsFiat(Math.abs(dollars));
  return strings(dollars < 0 ? 'perps.tpsl.expected_loss' : 'perps.tpsl.expected_profit', { amount });
}

function EntryField({
  label,
  text,
  isActive,
  onPress,
  testID,
}: {
  label: string;
  text: string;
  isActive: boolean;
  onPress: () => void;
  testID: string;
}) {
  const tw = useTailwind();
  return (
    <Touchable
      onPress={onPress}
      accessibilityLabel={`${label} ${text}`}
      aria-selected={isActive}
      testID={testID}
      style={tw(
        'min-h-16 flex-1 justify-between rounded-xl border px-4 py-2',
        isActive ? 'border-primary-default' : 'border-muted',
      )}
    >
      <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
        {label}
      </Text>
      <Text fontWeight={FontWeight.Medium} color={text ? TextColor.TextDefault : TextColor.TextMuted} numberOfLines={1}>
        {text || PERPS_CONSTANTS.FallbackDataDisplay}
      </Text>
    </Touchable>
  );
}

/** Keeps its height, so that the layout does not move when a message appears. */
export function SectionHelpText({
  errorMessage,
  expectedMessage,
  testID,
}: {
  errorMessage?: string;
  expectedMessage?: string;
  testID?: string;
}) {
  const tw = useTailwind();
  return (
    <View testID={testID}>
      <View style={{ opacity: 0 }} aria-hidden importantForAccessibility="no-hide-descendants">
        <HelpText severity={HelpTextSeverity.Danger} showIcon>
          {errorMessage ?? '\u00a0'}
        </HelpText>
      </View>
      <View style={tw('absolute left-0 right-0 top-0')}>
        {errorMessage ? (
          <HelpText severity={HelpTextSeverity.Danger} showIcon>
            {errorMessage}
          </HelpText>
        ) : expectedMessage ? (
          <HelpText color={TextColor.TextAlternative}>{expectedMessage}</HelpText>
        ) : null}
      </View>
    </View>
  );
}
