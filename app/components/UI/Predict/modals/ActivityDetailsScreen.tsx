/*
 * Shows one entry of the betting history: its amount, its market and the figures of the trade or
 * claim. The entry arrives as a navigation parameter, so the screen can draw at once. For a trade,
 * a query then loads the total including fees, and describeActivity runs again with it and may add
 * the fee rows. That function is pure and returns labelled rows; the component adds privacy,
 * separators and the link to the market.
 */
import {
  AvatarToken,
  Button,
  KeyValueRow,
  Screen,
  SensitiveText,
  SensitiveTextLength,
  TextColor,
  TextVariant,
  useTailwind,
} from '@nembra/design-system';
import {
  formatCents,
  formatCurrencyValue,
  formatPositionSize,
  formatPrice,
  PredictActivityType,
} from '@nembra/predict-controller';
import { useNavigation } from '@react-navigation/native';
import { useQuery } from '@tanstack/react-query';
import { Fragment } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { createWebviewNavDetails } from '~/screens/WebPage';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { formatDateAndTime } from '~/util/intl';
import { useParams } from '~/util/navigation/navUtils';
import { useCloseScreen } from '~/util/navigation/useCloseScreen';
import { formatFunds, roundFunds } from '../parts/formatFunds';
import { getPolymarketActivityUrl } from '../positions/getPolymarketActivityUrl';
import type { PredictTransactionRow } from '../positions/history';
import { predictTradeTotalOptions } from '../queries/predictQueries';
import { usePredictAddress } from '../queries/selectedAccount';

export const PredictActivityDetailsSelectorsIDs = {
  CONTAINER: 'predict-activity-details',
  AMOUNT_DISPLAY: 'predict-activity-details-amount',
  MARKET_LINK: 'predict-activity-details-market-link',
} as const;
const ids = PredictActivityDetailsSelectorsIDs;

/**
 * Passed to formatPrice for purchases, fees and totals, so that they share the same minimum of
 * decimals.
 */
const CENTS = { minimumDecimals: 2 };
/** In dollars. Smaller differences come from rounding. */
const LEAST_FEES = 0.005;

type Row = {
  label: string;
  value: string;
  color?: TextColor;
  /** True if the value is hidden in privacy mode. */
  isMonetary?: boolean;
};
/**
 * Everything the screen draws from an entry, already translated and formatted. The two groups of
 * rows are separated by a wider gap.
 */
type ActivityView = { showAmountBadge: boolean; amountDisplay: string; marketRows: Row[]; transactionRows: Row[] };

/** The details of a bet, a sale or a claim. `total` is what a trade has moved with its fees. */
export function describeActivity(
  { type, marketTitle, outcome, amountUsd, entry, netPnlUsd, totalNetPnlUsd = netPnlUsd }: PredictTransactionRow,
  total: number = amountUsd,
): ActivityView {
  // The total is above the amount for a purchase and below it for a sale, so the sign is dropped:
  // 10 and 10.2 give 0.2, as do 10 and 9.8. Without a known total it defaults to the amount, and
  // the fees are 0.
  const fees = Math.abs(total - amountUsd);
  const label = (name: 'market' | 'outcome' | 'date' | 'price' | 'shares') => strings(`predict.activity.${name}`);
  // A claim has one row at most, its net result, with zero coloured as a gain. Other entries list
  // the price, the shares if their number is known, and the fees with the total once the fees
  // reach LEAST_FEES. A difference of 0.004 therefore adds neither row.
  const transactionRows: Row[] =
    entry.type === 'claimWinnings'
      ? totalNetPnlUsd === undefined
        ? []
        : [
            {
              label: strings('predict.transactions.total_net_pnl'),
              value: formatCurrencyValue(totalNetPnlUsd, { showSign: true }) ?? '',
              color: totalNetPnlUsd < 0 ? TextColor.ErrorDefault : TextColor.SuccessDefault,
              isMonetary: true,
            },
          ]
      : [
          { label: label('price'), value: formatCents(entry.price) },
          ...(entry.size === undefined
            ? []
            : [{ label: label('shares'), value: formatPositionSize(entry.size), isMonetary: true }]),
          ...(fees < LEAST_FEES
            ? []
            : [
                { label: strings('pay.fees'), value: formatPrice(fees, CENTS), isMonetary: true },
                {
                  label: strings('pay.total'),
                  // Cut like the amount that was offered, and that has arrived.
                  value: type === PredictActivityType.BUY ? formatPrice(total, CENTS) : formatFunds(total),
                  isMonetary: true,
                },
              ]),
        ];
  // A purchase is shown without a sign, while a sale or claim is rounded first and then signed.
  // Market and outcome are left out when empty. The timestamp is in seconds and is multiplied by
  // 1000 for the milliseconds that the formatter gets.
  return {
    showAmountBadge: amountUsd > 0,
    amountDisplay:
      type === PredictActivityType.BUY
        ? formatPrice(amountUsd, CENTS)
        : (formatCurrencyValue(roundFunds(amountUsd), { showSign: true }) ?? ''),
    marketRows: [
      ...(marketTitle ? [{ label: label('market'), value: marketTitle }] : []),
      ...(outcome ? [{ label: label('outcome'), value: outcome }] : []),
      { label: label('date'), value: formatDateAndTime(entry.timestamp * 1000) },
    ],
    transactionRows,
  };
}

/**
 * The keys are the possible values of an activity's type, which the screen uses to look up its
 * title.
 */
const TITLES = {
  BUY: 'predict.activity.bought',
  SELL: 'predict.activity.sold',
  CLAIM: 'predict.activity.claimed',
} as const;

/** The details of an entry in the history. */
export function ActivityDetailsScreen() {
  const tw = useTailwind();
  const close = useCloseScreen();
  const isHidden = useSelector(selectPrivacyMode);
  const { navigate } = useNavigation<NavigationReference>();
  const { activity } = useParams<{ activity: PredictTransactionRow }>();
  const url = getPolymarketActivityUrl(activity);
  const address = usePredictAddress();
  // The options need an address even when none is selected. The '0x' just fills that place,
  // because the query is disabled in that case. Claims are not queried either, as their rows do
  // not use the total.
  const { data: total } = useQuery({
    ...predictTradeTotalOptions({ address: address ?? '0x', activity }),
    enabled: address !== undefined && activity.type !== PredictActivityType.CLAIM,
  });
  // A default parameter replaces undefined but not null. Passing null on would make the fees
  // Math.abs(null - 10) = 10 for an amount of 10, so it is converted first.
  const view = describeActivity(activity, total ?? undefined);
  const { showAmountBadge, amountDisplay, marketRows, transactionRows } = view;
  // In privacy mode the rows marked as monetary are hidden, such as shares, fees and totals. The
  // price per share, the market and the date stay readable.
  const draw = ({ label, value, color, isMonetary }: Row) => (
    <KeyValueRow
      keyLabel={label}
      value={
        <SensitiveText isHidden={isHidden && isMonetary} color={color} style={tw('shrink text-right')}>
          {value}
        </SensitiveText>
      }
    />
  );
  // The label serves as the key of a row, so labels must be unique within each group. The amount
  // needs both a positive value and a text, and the footer needs a link.
  return (
    <Screen
      title={strings(TITLES[activity.type])}
      onBack={close}
      testID={ids.CONTAINER}
      footer={
        url ? (
          <Button
            variant="secondary"
            size="lg"
            isFullWidth
            endIconName="Export"
            testID={ids.MARKET_LINK}
            onPress={() => navigate(...createWebviewNavDetails({ url }))}
          >
            {strings('predict.activity.view_market')}
          </Button>
        ) : undefined
      }
    >
      {showAmountBadge && amountDisplay ? (
        <View style={tw('items-center gap-3 py-8')}>
          <View accessible accessibilityLabel="USDC">
            <AvatarToken name="USDC" size="xl" />
          </View>
          <SensitiveText
            isHidden={isHidden}
            length={SensitiveTextLength.Medium}
            variant={TextVariant.DisplayMd}
            testID={ids.AMOUNT_DISPLAY}
          >
            {amountDisplay}
          </SensitiveText>
        </View>
      ) : null}
      {marketRows.map((row, index) => (
        <Fragment key={row.label}>
          {index > 0 ? <View style={tw('h-px bg-muted')} /> : null}
          {draw(row)}
        </Fragment>
      ))}
      {transactionRows.length === 0 ? null : <View style={tw('my-3 h-px bg-muted')} />}
      {transactionRows.map((row) => (
        <Fragment key={row.label}>{draw(row)}</Fragment>
      ))}
    </Screen>
  );
}
