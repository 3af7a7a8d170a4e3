import {
  Button,
  ButtonSize,
  FontWeight,
  HelpText,
  HelpTextSeverity,
  Icon,
  IconColor,
  IconSize,
  KeyValueRow,
  SegmentedControl,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsWindowShort,
  useTailwind,
} from '@nembra/design-system';
import { formatAddressToAssetId } from '@nembra/primitives';
import {
  getVornPaymentLegs,
  getVornSettlementSymbol,
  type VornOrderQuote,
  type VornPaymentLeg,
  type VornPaymentRoute,
} from '@nembra/vorn-protocol';
import { Fragment, useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { useVornFiat, VornPageFooter } from '~/components/UI/VornProgramme';
import { strings } from '~/locales/i18n';
import { selectAssetsPrice } from '~/selectors/assets/assetsState';
import { formatVornRawAmount } from '~/util/vorn';
import { writeNumberOf } from '~/util/vorn/write-amounts';
import { AmountField } from './AmountField';
import { ScopeMessage, TokenRow, writeAmount, writeQuantity } from './pieces';
import {
  formatPaymentAssetRate,
  formatPaymentSplit,
  getDirectExchangePreview,
  getDualPaymentPreviewLegs,
  getPaymentAssetShareBps,
  getPaymentWorth,
  listPaymentRoutes,
  normalizePaymentSplitBps,
  UNKNOWN_AMOUNT,
  type VornDualPaymentLeg,
} from './previews';
import { QuoteTime } from './QuoteTime';
import { readVornEntry } from './readVornEntry';
import { VornCommerceSelectorsIDs as IDs } from './testIds';
import type { CommerceProps } from './types';
import { useIsOver } from './useIsOver';

type OrderFormProps = CommerceProps & { text: string; onChange(text: string): void };

/** Asks for the value of an order, and shows what the user will pay for it. */
export function OrderForm({ config, isConnected, workflows, balances, text, onChange }: OrderFormProps) {
  const tw = useTailwind();
  const toFiat = useVornFiat();
  // On short phones the payment tokens are listed only with a quote, to leave space for the button: the header already
  // names them.
  const isWindowShort = useIsWindowShort();
  const prices = useSelector(selectAssetsPrice);
  const routes = listPaymentRoutes(config);
  const [chosenMode, setMode] = useState<string>();
  const route = routes.find(({ paymentMode }) => paymentMode === chosenMode) ?? routes[0];
  const { usdtDecimals, vornDecimals, settings, vornPriceUsdt, chainId, usdtToken } = config;
  const least = settings.limits && BigInt(settings.limits.minOrderUsdt);
  const { raw, problem } = readVornEntry(text, usdtDecimals, { least });
  const quote = findQuote(workflows.orderQuote, raw, route);
  const isOver = useIsOver(quote && Date.parse(quote.expiresAt));
  const legs: VornDualPaymentLeg[] = quote
    ? getVornPaymentLegs(quote, usdtDecimals)
    : getDualPaymentPreviewLegs(text, usdtDecimals, route?.paymentAssets, route?.paymentSplitBps);
  const worthOf = (leg: VornDualPaymentLeg) => {
    const assetId = formatAddressToAssetId(leg.tokenAddress, chainId);
    return getPaymentWorth(leg, usdtDecimals, assetId ? prices[assetId]?.usdPrice : undefined);
  };
  const [first, second] = quote ? getVornPaymentLegs(quote, usdtDecimals) : (route?.paymentAssets ?? []);
  const rate = formatPaymentAssetRate(
    first?.priceUsdtRaw ?? '',
    second?.priceUsdtRaw ?? '',
    usdtDecimals,
    usdtDecimals,
  );
  const undercounted = legs.find((leg) => worthOf(leg).isUndercounted);
  const lacking = legs.find((leg) => isLacking(leg, balances));
  const usdtBalance = balances?.[usdtToken.toLowerCase()];
  const isUsdtLacking = !route && raw !== undefined && usdtBalance !== undefined && usdtBalance < raw;
  const symbol = getVornSettlementSymbol(chainId);

  const preview = getDirectExchangePreview(text, usdtDecimals, vornDecimals, vornPriceUsdt, undefined).gross;
  const previewText = preview === UNKNOWN_AMOUNT ? undefined : writeQuantity(preview);
  const vornText = quote ? writeAmount(quote.vornAmount, vornDecimals) : previewText;
  const warning =
    (problem === 'too_many_decimals' && strings('ecosystem.entry.decimals', { symbol, decimals: usdtDecimals })) ||
    (problem === 'too_little' &&
      least !== undefined &&
      strings('ecosystem.error.minimum', { amount: writeAmount(least, usdtDecimals) })) ||
    (lacking &&
      strings('ecosystem.entry.lacking', {
        amount: `${writeAmount(lacking.amountRaw, lacking.decimals)} ${lacking.symbol}`,
      })) ||
    (isUsdtLacking && strings('ecosystem.entry.lacking', { amount: `${writeAmount(raw, usdtDecimals)} ${symbol}` }));
  const isReady = quote !== undefined && !isOver;
  const isBusy = workflows.action === 'quote-order' || workflows.action === 'pay-order';
  const isDisabled =
    !isConnected || !settings.ordersEnabled || raw === undefined || Boolean(warning) || workflows.action !== undefined;

  const press = () => (isReady ? workflows.payOrder() : workflows.quoteOrder(text, route?.paymentMode));
  // The terms push the button below the screen, so with a quote it is fixed at the bottom.
  const Foot = quote ? VornPageFooter : Fragment;
  return (
    <View style={tw('gap-4')}>
      <PaymentHeader routes={routes} route={route} onChoose={setMode} />
      <AmountField
        label={strings('ecosystem.order.value')}
        text={text}
        onChange={onChange}
        symbol={symbol}
        secondary={vornText && strings('ecosystem.order.opens', { amount: vornText })}
        isDisabled={isBusy}
        testID={IDs.ORDER_AMOUNT}
      />
      <View testID="vorn-order-payment-legs">
        {(legs.length > 0 || isWindowShort ? legs : (route?.paymentAssets ?? [])).map((leg, index) => {
          const amount = 'amountRaw' in leg ? `${writeAmount(leg.amountRaw, leg.decimals)} ${leg.symbol}` : leg.symbol;
          const share = route && getPaymentAssetShareBps(leg, index, normalizePaymentSplitBps(route.paymentSplitBps));
          return (
            <TokenRow
              key={leg.assetId}
              symbol={leg.symbol}
              title={'amountRaw' in leg ? strings('ecosystem.order.pay', { amount }) : amount}
              share={share === undefined ? undefined : formatPaymentSplit(share)}
              value={'valueUsdtRaw' in leg ? toFiat(worthOf(leg).dollars) : undefined}
              testID={`vorn-dual-payment-asset-${leg.symbol}`}
            />
          );
        })}
      </View>
      {legs.length > 1 && rate ? (
        <KeyValueRow
          keyLabel={strings('vorn_trade.rate')}
          value={`1 ${first?.symbol} = ${writeNumberOf(rate)} ${second?.symbol}`}
          testID={IDs.ORDER_RATE}
        />
      ) : null}
      {warning ? <HelpText severity={HelpTextSeverity.Danger}>{warning}</HelpText> : null}
      {undercounted ? (
        <HelpText severity={HelpTextSeverity.Warning}>
          {strings('ecosystem.order.undercounted', {
            amount: `${writeAmount(undercounted.amountRaw, undercounted.decimals)} ${undercounted.symbol}`,
            worth: toFiat(worthOf(undercounted).dollars) ?? '',
            value: toFiat(formatVornRawAmount(undercounted.valueUsdtRaw, usdtDecimals)) ?? '',
          })}
        </HelpText>
      ) : null}
      {settings.ordersEnabled ? null : <HelpText>{strings('vorn.error.paused')}</HelpText>}
      <Foot>
        {isReady && !isBusy ? <QuoteTime quote={quote} testID={IDs.ORDER_QUOTE} /> : null}
        <ScopeMessage workflows={workflows} scope="order" />
        <Button
          size={ButtonSize.Lg}
          isFullWidth
          isLoading={isBusy}
          isDisabled={isDisabled && !isBusy}
          onPress={press}
          testID={IDs.ORDER_BUTTON}
        >
          {strings(
            isReady
              ? legs.length > 1
                ? 'ecosystem.order.buy_in_two'
                : 'ecosystem.order.buy'
              : 'ecosystem.order.price',
          )}
        </Button>
      </Foot>
    </View>
  );
}

type PaymentHeaderProps = { routes: VornPaymentRoute[]; route?: VornPaymentRoute; onChoose(mode: string): void };

function PaymentHeader({ routes, route, onChoose }: PaymentHeaderProps) {
  const tw = useTailwind();
  const [isOpen, setIsOpen] = useState(false);
  const split = normalizePaymentSplitBps(route?.paymentSplitBps);
  const toLabel = ({ paymentAssets }: VornPaymentRoute) => paymentAssets.map(({ symbol }) => symbol).join(' + ');
  return (
    <View style={tw('gap-3')} testID="vorn-dual-payment-intro">
      <View style={tw('flex-row flex-wrap items-center justify-between gap-x-4')}>
        <Text variant={TextVariant.SectionHeading} accessibilityRole="header">
          {strings('ecosystem.commerce.buy_title')}
        </Text>
        {route ? (
          <Touchable
            accessibilityRole="button"
            aria-expanded={isOpen}
            isDisabled={routes.length < 2}
            onPress={() => setIsOpen(!isOpen)}
            testID={IDs.PAYMENT_MODE}
            style={tw('min-h-11 shrink flex-row items-center gap-2')}
          >
            <View style={tw('shrink flex-row flex-wrap gap-x-2')}>
              <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
                {toLabel(route)}
              </Text>
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {`${formatPaymentSplit(split)} / ${formatPaymentSplit(10_000 - split)}`}
              </Text>
            </View>
            {routes.length > 1 ? (
              <Icon name={isOpen ? 'ArrowUp' : 'ArrowDown'} size={IconSize.Sm} color={IconColor.IconAlternative} />
            ) : null}
          </Touchable>
        ) : null}
      </View>
      {isOpen && route ? (
        <SegmentedControl
          accessibilityLabel={strings('ecosystem.order.pay_with')}
          options={routes.map((one) => ({
            value: one.paymentMode,
            label: toLabel(one),
            testID: `${IDs.PAYMENT_MODE}-${one.paymentMode}`,
          }))}
          value={route.paymentMode}
          onChange={(mode) => {
            onChoose(mode);
            setIsOpen(false);
          }}
        />
      ) : null}
    </View>
  );
}

/** The quote, only if it matches the entered amount and payment method. */
function findQuote(quote: VornOrderQuote | undefined, raw: bigint | undefined, route: VornPaymentRoute | undefined) {
  const isSameValue = quote !== undefined && raw !== undefined && quote.amountUsdt === String(raw);
  const wanted = route?.paymentAssets.map(({ assetId }) => assetId.toUpperCase()) ?? ['USDT'];
  const isSameMode = quote && getVornPaymentLegs(quote).every(({ assetId }) => wanted.includes(assetId.toUpperCase()));
  return isSameValue && isSameMode ? quote : undefined;
}

function isLacking(leg: Pick<VornPaymentLeg, 'tokenAddress' | 'amountRaw'>, balances: CommerceProps['balances']) {
  const held = balances?.[leg.tokenAddress.toLowerCase()];
  return held !== undefined && held < BigInt(leg.amountRaw);
}
