/*
 * Shows a market's high, low, volume, open interest and funding rate as labelled items. The
 * figures come from one hook, looked up by the market's symbol, and pass through `write`, which
 * chooses between a formatted `Value` and a `Missing` placeholder. The countdown beside the
 * funding rate is fed from the `market` object instead, so it does not wait for the statistics.
 */
import { FontWeight, SectionHeader, Skeleton, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { formatFundingRate, formatPerpsPrice, formatVolume } from '~/util/perps';
import type { ShownMarket } from '../frame/usePerpsNavigation';
import { usePerpsMarketStats } from '../hooks/usePerpsMarketStats';
import { PerpsMarketDetailsViewSelectorsIDs as ids } from '../testIds';
import { PerpsInfoButton } from '../tooltips/PerpsInfoButton';
import { FundingCountdown } from './FundingCountdown';

/** The market's statistics since yesterday, and its funding rate. */
export function PerpsMarketStatisticsCard({ market }: { market: ShownMarket }) {
  const tw = useTailwind();
  const stats = usePerpsMarketStats(market.symbol);
  // Only `undefined` counts as missing, so a volume of 0 is still formatted and shown as a figure.
  // A plain truthiness test would turn that zero into a placeholder.
  const write = (value: number | undefined, format: (value: number) => string) =>
    value === undefined ? <Missing isLoading={stats.isLoading} /> : <Value>{format(value)}</Value>;
  return (
    <View style={tw('py-3')} testID={ids.STATISTICS}>
      <SectionHeader title={strings('perps.market_details.statistics')} />
      <View style={tw('gap-3')}>
        <View style={tw('flex-row gap-3')}>
          <Item label={strings('perps.market_details.high')}>{write(stats.high24h, formatPerpsPrice)}</Item>
          <Item label={strings('perps.market_details.low')}>{write(stats.low24h, formatPerpsPrice)}</Item>
        </View>
        <View style={tw('flex-row gap-3')}>
          <Item label={strings('perps.market_details.volume')}>{write(stats.volume24h, formatVolume)}</Item>
          <Item
            label={strings('perps.market_details.open_interest')}
            info={<PerpsInfoButton contentKey="open_interest" />}
          >
            {write(stats.openInterest, formatVolume)}
          </Item>
        </View>
        <Item label={strings('perps.market_details.funding_rate')} info={<PerpsInfoButton contentKey="funding_rate" />}>
          <View style={tw('flex-row items-baseline gap-1')}>
            {write(stats.fundingRate, (rate) => formatFundingRate(rate))}
            <FundingCountdown
              nextFundingTime={market.nextFundingTime}
              fundingIntervalHours={market.fundingIntervalHours}
            />
          </View>
        </Item>
      </View>
    </View>
  );
}

/**
 * `flex-1` lets two items share a row equally. The label row has a minimum height, so an item
 * without an info button keeps its value level with a neighbour that has one.
 */
function Item({ label, info, children }: { label: string; info?: ReactNode; children: ReactNode }) {
  const tw = useTailwind();
  return (
    <View style={tw('min-h-12 flex-1')}>
      <View style={tw('min-h-6 flex-row items-center gap-1')}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {label}
        </Text>
        {info}
      </View>
      {children}
    </View>
  );
}

const Value = ({ children }: { children: string }) => <Text fontWeight={FontWeight.Medium}>{children}</Text>;

/**
 * The skeleton stands in only while the statistics load. A figure that is still undefined
 * afterwards ends as "--", so the card does not seem to load forever.
 */
function Missing({ isLoading }: { isLoading: boolean }) {
  return isLoading ? <Skeleton height={24} width={72} /> : <Text color={TextColor.TextMuted}>--</Text>;
}
