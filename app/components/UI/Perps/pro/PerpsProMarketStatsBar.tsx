import { FontWeight, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { formatPerpsFiat } from '@nembra/perps-controller';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { strings } from '~/locales/i18n';
import { formatFundingRate, formatVolume, PRICE_RANGES_UNIVERSAL } from '~/util/perps';
import type { ShownMarket } from '../frame/usePerpsNavigation';
import { usePerpsMarketStats } from '../hooks/usePerpsMarketStats';
import { usePerpsLivePrices } from '../hooks/usePerpsPrices';
import { FundingCountdown } from '../market/FundingCountdown';
import { PerpsProMarketViewSelectorsIDs as ids } from '../testIds';

const NOTHING = '-';

/** Returns "-" for an invalid price. */
export function formatLivePrice(price: string | undefined): string {
  const value = Number(price || Number.NaN);
  return Number.isFinite(value) && value > 0 ? formatPerpsFiat(value, { ranges: PRICE_RANGES_UNIVERSAL }) : NOTHING;
}

/** A market's statistics in one line. */
export function PerpsProMarketStatsBar({ market }: { market: ShownMarket }) {
  const tw = useTailwind();
  const { symbol, nextFundingTime, fundingIntervalHours } = market;
  const live = usePerpsLivePrices({ symbols: [symbol], throttleMs: 1000 })[symbol];
  const stats = usePerpsMarketStats(symbol);
  const write = (value: number | undefined, format: (value: number) => string) =>
    value === undefined ? NOTHING : format(value);
  const price = (value: number) => formatLivePrice(String(value));
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={tw('items-center gap-6 px-6')}
      style={tw('grow-0')}
      testID={ids.STATS}
    >
      <StatItem label={strings('perps.pro.mark')} value={formatLivePrice(live?.markPrice ?? live?.price)} />
      <StatItem
        label={strings('perps.pro.funding')}
        value={write(stats.fundingRate, (rate) => formatFundingRate(rate))}
        endAccessory={
          <FundingCountdown nextFundingTime={nextFundingTime} fundingIntervalHours={fundingIntervalHours} />
        }
      />
      <StatItem label={strings('perps.pro.volume')} value={write(stats.volume24h, formatVolume)} />
      <StatItem label={strings('perps.market_details.open_interest')} value={write(stats.openInterest, formatVolume)} />
      <StatItem label={strings('perps.market_details.high')} value={write(stats.high24h, price)} />
      <StatItem label={strings('perps.market_details.low')} value={write(stats.low24h, price)} />
    </ScrollView>
  );
}

function StatItem({ label, value, endAccessory }: { label: string; value: string; endAccessory?: ReactNode }) {
  const tw = useTailwind();
  return (
    <View style={tw('min-h-11 flex-row items-center gap-2')}>
      <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} numberOfLines={1}>
        {label}
      </Text>
      <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium} numberOfLines={1}>
        {value}
      </Text>
      {endAccessory}
    </View>
  );
}
