import { SectionHeader, Text, TextButton, TextColor, useTailwind, useTextScale } from '@nembra/design-system';
import { PERPS_EVENT_PROPERTY } from '@nembra/perps-controller';
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { View } from 'react-native';
import { KestlyticsEvents } from '~/core/Analytics';
import { strings } from '~/locales/i18n';
import type { ShownMarket } from '../frame/usePerpsNavigation';
import { usePerpsAnalyticsTracker } from '../hooks/usePerpsAnalyticsTracker';
import { PerpsMarketDetailsViewSelectorsIDs as ids } from '../testIds';

export const PERPS_MARKET_ABOUT_COLLAPSED_LINES = 3;
export const PERPS_MARKET_ABOUT_VISIBILITY_THRESHOLD = 0.2;
const PERPS_MARKET_ABOUT_INTERACTION_TYPE = {
  DISPLAYED: 'market_about_section_displayed',
  VIEWED: 'market_about_section_viewed',
} as const;
const PERPS_MARKET_ABOUT_EVENT_PROPERTY = {
  MARKET_SYMBOL: 'market_symbol',
  MARKET_TYPE: 'market_type',
  DESCRIPTION_LENGTH: 'description_length',
} as const;

export type AboutSectionRef = { onScroll(offset: number, viewportHeight: number): void };

/** A text of this length fits into three lines on any phone. Longer ones are cut, with a button to expand them. */
const CERTAINLY_SHORT = 100;

/** A market's description. Reports once that it was scrolled into view. */
export function PerpsMarketAboutSection({
  ref,
  market,
  description,
}: {
  ref?: Ref<AboutSectionRef>;
  market: ShownMarket;
  description: string;
}) {
  const tw = useTailwind();
  const { track } = usePerpsAnalyticsTracker();
  const [isWhole, setWhole] = useState(false);
  const isLong = description.length > CERTAINLY_SHORT / useTextScale();
  const place = useRef({ top: 0, height: 0 });
  const hasBeenViewed = useRef(false);
  const report = (type: string) =>
    track(KestlyticsEvents.PERPS_UI_INTERACTION, {
      [PERPS_EVENT_PROPERTY.INTERACTION_TYPE]: type,
      [PERPS_MARKET_ABOUT_EVENT_PROPERTY.MARKET_SYMBOL]: market.symbol,
      ...(market.marketType && { [PERPS_MARKET_ABOUT_EVENT_PROPERTY.MARKET_TYPE]: market.marketType }),
      [PERPS_MARKET_ABOUT_EVENT_PROPERTY.DESCRIPTION_LENGTH]: description.length,
    });
  const reportDisplayed = useEffectEvent(() => report(PERPS_MARKET_ABOUT_INTERACTION_TYPE.DISPLAYED));
  // biome-ignore lint/correctness/useExhaustiveDependencies: each market is tracked once.
  useEffect(() => {
    hasBeenViewed.current = false;
    reportDisplayed();
  }, [market.symbol]);

  useImperativeHandle(ref, () => ({
    onScroll(offset, viewportHeight) {
      const { top, height } = place.current;
      const visible = Math.min(offset + viewportHeight, top + height) - Math.max(offset, top);
      if (hasBeenViewed.current || height === 0) return;
      if (visible / height < PERPS_MARKET_ABOUT_VISIBILITY_THRESHOLD) return;
      hasBeenViewed.current = true;
      report(PERPS_MARKET_ABOUT_INTERACTION_TYPE.VIEWED);
    },
  }));

  return (
    <View
      testID={ids.ABOUT}
      style={tw('px-6 py-3')}
      onLayout={({ nativeEvent: { layout } }) => {
        place.current = { top: layout.y, height: layout.height };
      }}
    >
      <SectionHeader title={strings('perps.market_details.about', { market: market.name ?? market.symbol })} />
      <Text
        color={TextColor.TextAlternative}
        numberOfLines={isWhole || !isLong ? undefined : PERPS_MARKET_ABOUT_COLLAPSED_LINES}
      >
        {description}
      </Text>
      {isLong ? (
        <TextButton onPress={() => setWhole(!isWhole)} aria-expanded={isWhole} twClassName="min-h-11 self-start">
          {strings(isWhole ? 'perps.position.less' : 'perps.position.more')}
        </TextButton>
      ) : null}
    </View>
  );
}
