import type { ReportTrend } from '@nembra/ai-digest-controller';
import {
  Button,
  ButtonSize,
  FontWeight,
  HeaderStandard,
  Icon,
  IconColor,
  IconSize,
  Screen,
  Skeleton,
  TabEmptyState,
  Text,
  TextColor,
  TextVariant,
  Touchable,
  useTailwind,
} from '@nembra/design-system';
import { getChainIdOfAsset } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { createQuickBuyNavDetails, isVorn } from '~/components/UI/QuickBuy';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { selectAllowedChainRanking } from '~/selectors/bridge';
import { selectMarketInsightsEnabled } from '~/selectors/featureFlagController/home';
import { useParams } from '~/util/navigation/navUtils';
import { openInBrowser } from '~/util/navigation/openInBrowser';
import { AnimatedSection } from './AnimatedSection';
import { MarketInsightsTweetCard } from './MarketInsightsTweetCard';
import { MarketInsightsSelectorsIDs as ids } from './testIds';
import { useMarketInsights } from './useMarketInsights';

const { MODAL, SHEET } = RouteNames;
const STEP_MS = 80;

/** The full AI-generated report about one market. */
export function MarketInsightsView() {
  const tw = useTailwind();
  const { goBack, navigate } = useNavigation<NavigationReference>();
  const { assetId, symbol, isRestricted } = useParams<RouteParams[typeof RouteNames.MARKET_INSIGHTS]>();
  const [attempt, setAttempt] = useState(0);
  const { report, isLoading, error, timeAgo } = useMarketInsights(
    assetId,
    useSelector(selectMarketInsightsEnabled),
    attempt,
  );
  const buy = useBuy(assetId, symbol);

  return (
    <Screen
      header={<MarketInsightsViewHeader onBackPress={goBack} />}
      footer={
        // Only the token's own page can tell whether a restricted token may be bought here.
        report && buy && !isRestricted ? (
          <Button size={ButtonSize.Lg} isFullWidth onPress={buy} testID={ids.BUY_BUTTON}>
            {`${strings('quick_buy.buy')} ${symbol}`}
          </Button>
        ) : undefined
      }
      testID={ids.VIEW}
    >
      {isLoading ? (
        <View style={tw('gap-4 pt-6')}>
          <Skeleton width={300} height={64} />
          <Skeleton width={320} height={120} />
        </View>
      ) : report ? (
        <View style={tw('gap-6 pb-8 pt-6')}>
          <AnimatedSection>
            <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
              {strings('market_insights.of_asset', { symbol })}
            </Text>
            <Text variant={TextVariant.HeadingLg} accessibilityRole="header" twClassName="py-2">
              {report.headline}
            </Text>
            <Touchable
              onPress={() => navigate(MODAL.ROOT_MODAL_FLOW, { screen: SHEET.MARKET_INSIGHTS_DISCLAIMER })}
              accessibilityHint={strings('market_insights.disclaimer.open')}
              style={tw('min-h-11 flex-row items-center gap-1 self-start rounded-lg')}
              pressedStyle={tw('opacity-50')}
              testID={ids.DISCLAIMER_BUTTON}
            >
              <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
                {strings('market_insights.written', { age: timeAgo })}
              </Text>
              <Icon name="Info" size={IconSize.Sm} color={IconColor.IconAlternative} />
            </Touchable>
            <Text>{report.summary}</Text>
          </AnimatedSection>
          {report.trends.length > 0 ? (
            <AnimatedSection delay={STEP_MS}>
              <Text variant={TextVariant.HeadingSm} accessibilityRole="header">
                {strings('market_insights.trends')}
              </Text>
              {report.trends.map((trend) => (
                <MarketInsightsTrendItem key={trend.title} trend={trend} />
              ))}
            </AnimatedSection>
          ) : null}
          {report.posts.length > 0 ? (
            <AnimatedSection delay={2 * STEP_MS}>
              <Text variant={TextVariant.HeadingSm} accessibilityRole="header" twClassName="pb-3">
                {strings('market_insights.posts')}
              </Text>
              <MarketInsightsTweetCard posts={report.posts} onPress={openInBrowser} />
            </AnimatedSection>
          ) : null}
        </View>
      ) : (
        <TabEmptyState
          description={strings(error === null ? 'market_insights.none' : 'market_insights.failed')}
          {...(error !== null && {
            actionButtonText: strings('market_insights.try_again'),
            onAction: () => setAttempt(attempt + 1),
          })}
        />
      )}
    </Screen>
  );
}

/** Undefined if there is nothing to buy here: a perpetual market has no token, and VORN has its own screen. */
function useBuy(assetId: string, symbol: string): (() => void) | undefined {
  const { navigate } = useNavigation<NavigationReference>();
  const chain = getChainIdOfAsset(assetId);
  const isServed = useSelector(selectAllowedChainRanking).some(({ chainId }) => chainId === chain);
  if (!isServed || isVorn({ symbol })) return undefined;
  const target = { tokenAddress: assetId, tokenSymbol: symbol, chain };
  return () => navigate(...createQuickBuyNavDetails({ target, analyticsContext: { source: 'market_insights' } }));
}

export function MarketInsightsViewHeader({ onBackPress }: { onBackPress: () => void }) {
  return <HeaderStandard title={strings('market_insights.title')} onBack={onBackPress} testID={ids.VIEW_HEADER} />;
}

function MarketInsightsTrendItem({ trend: { title, description, impact } }: { trend: ReportTrend }) {
  const tw = useTailwind();
  const isGood = impact === 'positive';
  const isBad = impact === 'negative';
  return (
    <View style={tw('flex-row gap-3 py-3')}>
      <Icon
        name={isGood ? 'TrendUp' : isBad ? 'TrendDown' : 'Minus'}
        color={isGood ? IconColor.SuccessDefault : isBad ? IconColor.ErrorDefault : IconColor.IconAlternative}
      />
      <View style={tw('flex-1')}>
        <Text fontWeight={FontWeight.Medium}>{title}</Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {description}
        </Text>
      </View>
    </View>
  );
}
