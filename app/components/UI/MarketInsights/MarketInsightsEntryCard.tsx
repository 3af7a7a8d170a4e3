import type { MarketInsightsReport } from '@nembra/ai-digest-controller';
import { FontWeight, Skeleton, Text, TextColor, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { AnimatedGradientBorder } from './decorations/AnimatedGradientBorder';
import { GradientArrowIcon, GradientSparkleIcon, GradientText } from './decorations/gradient';
import { SlidingTextCarousel } from './decorations/SlidingTextCarousel';
import { MarketInsightsSelectorsIDs as ids } from './testIds';

export type MarketInsightsEntryCardProps = {
  report: MarketInsightsReport;
  timeAgo: string;
  assetId: string;
  symbol: string;
  /** The token may not be traded in every country. */
  isRestricted?: boolean;
};

/** A short AI-generated summary of a market. A press opens the full report. */
export function MarketInsightsEntryCard({ report, timeAgo, ...market }: MarketInsightsEntryCardProps) {
  const tw = useTailwind();
  const { navigate } = useNavigation<NavigationReference>();
  const [dimensions, setDimensions] = useState<{ width: number; height: number }>();
  const { headline, trends } = report;
  const texts = useMemo(() => [headline, ...trends.map(({ title }) => title)], [headline, trends]);
  return (
    <Touchable
      onPress={() => navigate(RouteNames.MARKET_INSIGHTS, market)}
      accessibilityLabel={strings('market_insights.open', { headline })}
      onLayout={({ nativeEvent: { layout } }) => setDimensions({ width: layout.width, height: layout.height })}
      style={tw('my-3 gap-2 rounded-2xl bg-section p-4')}
      pressedStyle={tw('opacity-50')}
      testID={ids.ENTRY_CARD}
    >
      <View style={tw('flex-row items-center gap-2')}>
        <GradientSparkleIcon />
        <View style={tw('flex-1')}>
          <GradientText variant={TextVariant.BodyMd} fontWeight={FontWeight.Medium}>
            {strings('market_insights.title')}
          </GradientText>
        </View>
        <GradientArrowIcon />
      </View>
      <SlidingTextCarousel texts={texts} />
      <Text variant={TextVariant.BodyXs} color={TextColor.TextAlternative}>
        {strings('market_insights.written', { age: timeAgo })}
      </Text>
      <AnimatedGradientBorder dimensions={dimensions} animationKey={1} />
    </Touchable>
  );
}

export function MarketInsightsEntryCardSkeleton() {
  const tw = useTailwind();
  return (
    <View style={tw('my-3 gap-2 rounded-2xl bg-section p-4')} testID={ids.ENTRY_CARD_SKELETON}>
      <Skeleton width={140} height={24} />
      <Skeleton width={260} height={40} />
      <Skeleton width={160} height={16} />
    </View>
  );
}
