/*
 * Lists the fee rates from the route's params as percentages: the exchange's share, the wallet's
 * share before its discount, the discount if there is one, and the sum. Without rates it renders
 * nothing.
 */
import { KeyValueRow, SectionDivider, useTailwind } from '@nembra/design-system';
import { formatPercent } from '@nembra/primitives';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { useParams } from '~/util/navigation/navUtils';

/** Fractions of the trade's value. */
export type ShownFeeRates = { protocolFeeRate: number; nembraFeeRate: number; discountRate?: number };

/**
 * The fraction 0.00045 becomes 0.045 percent, so fewer than three decimals would distort it.
 */
const writeRate = (rate: number) => formatPercent(rate * 100, { maximumFractionDigits: 4 });

/** The shares of the exchange and the wallet in the fee, if the screen below knows the rates. */
export function FeesTooltipContent({ testID }: { testID: string }) {
  const tw = useTailwind();
  const { fees } = useParams<{ fees?: ShownFeeRates }>();
  if (!fees) return null;
  // `nembraFeeRate` is already net of the discount, so the wallet's row adds it back: 0.0009 with
  // a discount of 0.0001 gives rows of 0.1 and -0.01 percent, while the sum uses 0.0009.
  const { protocolFeeRate, nembraFeeRate, discountRate = 0 } = fees;
  return (
    <View style={tw('pt-2')} testID={testID}>
      <KeyValueRow keyLabel={strings('perps.fees.exchange')} value={writeRate(protocolFeeRate)} />
      <KeyValueRow keyLabel={strings('perps.fees.wallet')} value={writeRate(nembraFeeRate + discountRate)} />
      {discountRate > 0 ? (
        <KeyValueRow keyLabel={strings('perps.fees.discount')} value={`-${writeRate(discountRate)}`} />
      ) : null}
      <SectionDivider />
      <KeyValueRow keyLabel={strings('perps.fees.together')} value={writeRate(protocolFeeRate + nembraFeeRate)} />
    </View>
  );
}
