import type { BridgeQuote } from '@nembra/bridge-controller';
import {
  ButtonIcon,
  FontFamily,
  FontWeight,
  Icon,
  IconColor,
  KeyValueRow,
  Skeleton,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useIsTextEnlarged,
  useTailwind,
} from '@nembra/design-system';
import { formatPercent, formatTokenQuantity } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { BigNumber } from 'bignumber.js';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { usePriceImpactViewData } from '~/hooks/usePriceImpactViewData';
import { locale, strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectDestToken, selectSlippage, selectSourceToken } from '~/selectors/bridge';
import { selectCurrentCurrency } from '~/selectors/currencyRateController';
import { formatAmount } from '~/util/amounts';
import {
  findNativeSourceToken,
  formatCurrency,
  formatMinimumReceived,
  getNembraFeePercent,
  isGaslessQuote,
  nameProvider,
} from '~/util/swaps';
import { useTokenFiatRate } from '../inputs/useTokenFiatRate';
import { BridgeViewSelectorsIDs as IDs } from '../testIds';
import { useBridgeQuoteDataContext } from './BridgeQuoteDataProvider';
import { QuoteCountdownTimer } from './QuoteCountdownTimer';
import { priceOwnFee } from './sumFees';
import { useRecipientDisplayData } from './useRecipientDisplayData';

const { MODALS } = RouteNames.BRIDGE;
const ROW = 'min-h-11 py-0';

/** The details of a trade before it is sent. While the amount is being typed, only the rate. */
export function QuoteDetailsCard({ isShort = false }: { isShort?: boolean }) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const { activeQuote } = useBridgeQuoteDataContext();
  const sourceToken = useSelector(selectSourceToken);
  const destToken = useSelector(selectDestToken);
  const slippage = useSelector(selectSlippage);
  const currency = useSelector(selectCurrentCurrency);
  const feeRate = useTokenFiatRate(sourceToken);
  const impact = usePriceImpactViewData(activeQuote?.quote.priceData.priceImpact.amount);
  if (!activeQuote || !sourceToken || !destToken) return null;

  const open = (screen: (typeof MODALS)[keyof typeof MODALS]) => () => navigate(MODALS.ROOT, { screen });
  const { quote, gasFee, relayerFee, minToTokenAmount, estimatedProcessingTimeInSeconds, swapRate } = activeQuote;
  const coin = findNativeSourceToken(String(quote.srcChainId))?.symbol ?? '';
  const worth = (value: string | undefined) => (value === undefined ? undefined : formatCurrency(value, currency));
  const rate = swapRate && formatRate(swapRate);

  return (
    <View testID={IDs.QUOTE_DETAILS} style={tw('gap-2 px-4')}>
      <QuoteCountdownTimer>
        <Touchable
          testID={IDs.RATE}
          accessibilityHint={strings('bridge.all_quotes')}
          onPress={open(MODALS.QUOTE_SELECTOR_MODAL)}
          style={tw('min-h-8 flex-row items-center gap-1')}
          pressedStyle={tw('opacity-50')}
        >
          <Text fontWeight={FontWeight.Medium} twClassName="shrink">
            {rate
              ? strings('bridge.rate', { source: sourceToken.symbol, rate, dest: destToken.symbol })
              : strings('bridge.all_quotes')}
          </Text>
          <Icon name="ArrowRight" size="sm" color={IconColor.IconAlternative} />
        </Touchable>
      </QuoteCountdownTimer>
      {isShort ? null : (
        <View>
          <NetworkFeeRow quote={activeQuote} coin={coin} worth={worth} fee={gasFee?.total} />
          {Number(relayerFee?.amount) > 0 ? (
            <FactRow
              label={strings('bridge.carriage')}
              detail={`${formatAmount(locale, new BigNumber(relayerFee?.amount ?? 0))} ${coin}`}
              value={worth(relayerFee?.valueInCurrency)}
            />
          ) : null}
          <FactRow
            label={strings('bridge.own_fee')}
            detail={strings('bridge.own_fee_included', {
              percent: formatTokenQuantity(getNembraFeePercent(activeQuote), locale),
            })}
            value={worth(priceOwnFee(activeQuote, feeRate))}
          />
          <KeyValueRow
            twClassName={ROW}
            keyLabel={strings('bridge.price_impact')}
            value={
              quote.priceData.priceImpact.amount === undefined ? strings('bridge.unknown') : impact.formattedPriceImpact
            }
            valueTextProps={{ color: IMPACT_COLOR[impact.level] }}
            valueStartAccessory={
              impact.level === 'normal' ? null : (
                <Icon name="Danger" size="sm" color={impact.level === 'error' ? 'error-default' : 'warning-default'} />
              )
            }
          />
          <KeyValueRow
            twClassName={ROW}
            keyLabel={strings('bridge.slippage')}
            value={
              Number(slippage) >= 0
                ? formatPercent(Number(slippage ?? 0), { maximumFractionDigits: 5 })
                : strings('bridge.automatic')
            }
            valueEndAccessory={
              <EditButton
                label={strings('bridge.change_slippage')}
                onPress={open(MODALS.DEFAULT_SLIPPAGE_MODAL)}
                testID={IDs.SLIPPAGE_BUTTON}
              />
            }
          />
          <KeyValueRow
            twClassName={ROW}
            testID={IDs.MINIMUM_RECEIVED}
            keyLabel={strings('bridge.minimum_received')}
            value={`${formatMinimumReceived(minToTokenAmount?.amount ?? '')} ${destToken.symbol}`}
          />
          <KeyValueRow
            twClassName={ROW}
            keyLabel={strings('bridge.arrives_in')}
            value={describeDuration(estimatedProcessingTimeInSeconds)}
          />
          <RecipientRow />
          {quote.srcChainId === quote.destChainId ? null : (
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="pb-2">
              {strings('bridge.trusted', { provider: nameProvider(activeQuote) })}
            </Text>
          )}
        </View>
      )}
    </View>
  );
}

/** The account that gets the tokens. Without an address on their network, the user has to choose another one. */
export function RecipientRow() {
  const tw = useTailwind();
  const isEnlarged = useIsTextEnlarged();
  const { navigate } = useNavigation<NavigationReference>();
  const { accountName, recipientText } = useRecipientDisplayData();
  return (
    <KeyValueRow
      twClassName={ROW}
      testID={IDs.RECIPIENT}
      keyLabel={strings('bridge.recipient')}
      value={
        <View style={tw('shrink flex-row items-center gap-x-2', isEnlarged && 'flex-wrap justify-end')}>
          <Text fontWeight={FontWeight.Medium} numberOfLines={1} twClassName="shrink">
            {accountName}
          </Text>
          <Text variant={TextVariant.BodySm} fontFamily={FontFamily.Mono} color={TextColor.TextAlternative}>
            {recipientText}
          </Text>
        </View>
      }
      valueEndAccessory={
        <EditButton
          label={strings('bridge.change_recipient')}
          onPress={() => navigate(MODALS.ROOT, { screen: MODALS.RECIPIENT_SELECTOR_MODAL })}
          testID={`${IDs.RECIPIENT}-edit`}
        />
      }
    />
  );
}

const IMPACT_COLOR = {
  normal: TextColor.TextDefault,
  warning: TextColor.WarningDefault,
  error: TextColor.ErrorDefault,
} as const;

type NetworkFeeProps = {
  quote: BridgeQuote;
  coin: string;
  worth(value: string | undefined): string | undefined;
  fee: { amount?: string; valueInCurrency?: string } | undefined;
};

function NetworkFeeRow({ quote, coin, worth, fee }: NetworkFeeProps) {
  const label = strings('bridge.network_fee');
  if (quote.quote.gasSponsored) return <FactRow label={label} value={strings('bridge.sponsored')} />;
  if (isGaslessQuote(quote.quote)) {
    return (
      <FactRow label={label} detail={strings('bridge.included')} value={worth(quote.includedTxFees?.valueInCurrency)} />
    );
  }
  const amount = fee?.amount ? `${formatAmount(locale, new BigNumber(fee.amount))} ${coin}` : undefined;
  return <FactRow label={label} detail={amount} value={worth(fee?.valueInCurrency)} />;
}

/** The detail has a quieter colour if a value stands beside it. */
function FactRow({ label, detail, value }: { label: string; detail?: string; value?: string }) {
  return (
    <KeyValueRow
      twClassName={ROW}
      keyLabel={label}
      value={value ?? detail ?? strings('bridge.unknown')}
      valueStartAccessory={
        value && detail ? (
          <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} twClassName="shrink text-right">
            {detail}
          </Text>
        ) : null
      }
    />
  );
}

function EditButton({ label, onPress, testID }: { label: string; onPress(): void; testID: string }): ReactNode {
  return (
    <ButtonIcon
      iconName="Edit"
      size="sm"
      iconProps={{ color: IconColor.PrimaryDefault }}
      accessibilityLabel={label}
      onPress={onPress}
      testID={testID}
      twClassName="-mr-1"
    />
  );
}

/** Shows two decimals of a large rate, and the first significant digits of a small one. */
function formatRate(rate: string): string {
  const exact = new BigNumber(rate);
  const short = exact.gte(1) ? exact.decimalPlaces(2) : exact.precision(4);
  return formatTokenQuantity(short.toFixed(), locale, 12);
}

export function describeDuration(seconds: number): string {
  return seconds < 60
    ? strings('bridge.about_seconds', { count: Math.max(1, Math.round(seconds)) })
    : strings('bridge.about_minutes', { count: Math.ceil(seconds / 60) });
}

const SKELETON_ROWS = [
  ['35%', '42%'],
  ['28%', '24%'],
  ['30%', '18%'],
  ['32%', '22%'],
] as const;

export function QuoteDetailsCardSkeleton() {
  const tw = useTailwind();
  return (
    <View testID={IDs.QUOTE_DETAILS_SKELETON} style={tw('mx-4 gap-3.5 rounded-xl border border-muted bg-default p-4')}>
      {SKELETON_ROWS.map(([left, right]) => (
        <View key={left} testID="quote-details-card-loading-row" style={tw('flex-row items-center justify-between')}>
          <Skeleton height={18} width={left} />
          <Skeleton height={18} width={right} />
        </View>
      ))}
    </View>
  );
}
