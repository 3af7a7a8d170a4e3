import { HeaderStandard, Screen, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { KALSHI_VENUE_ID } from '@nembra/predict-controller';
import { useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { TraceName } from '~/util/trace';
import { usePredictEntryPoint } from '../entry/entryPoint';
import { useFeedReport } from '../feeds/PredictFeedScreen';
import { SectionTitle } from '../home/SectionTitle';
import { FeedError, FeedLoading } from './FeedStates';
import { FEED_SCREENS, type FeedScreenDefinition } from './feedScreens';
import { PredictEventCard } from './PredictEventCard';
import { useFeed } from './queries';
import { PredictHomeTestIds as ids } from './testIds';
import { useNextNavigation } from './useNextNavigation';
import { usePredictNextMeasurement } from './usePredictNextMeasurement';

const SHOWN = 3;

/** The start screen of the second venue: the next games of each league. */
export function PredictNextHome() {
  const tw = useTailwind();
  const { goBack } = useNextNavigation();
  const [settled, setSettled] = useState<readonly string[]>([]);
  const sections = Object.entries(FEED_SCREENS);
  useFeedReport({ feedId: 'next_home', entryPoint: usePredictEntryPoint() });
  usePredictNextMeasurement({
    traceName: TraceName.PredictNextHomeView,
    conditions: sections.map(([id]) => settled.includes(id)),
  });
  return (
    <Screen testID={ids.HOME} scrollTestID={ids.SCROLL} header={<HeaderStandard onBack={goBack} />}>
      <Text variant={TextVariant.PageHeading} accessibilityRole="header">
        {strings('predict.title')}
      </Text>
      <View style={tw('gap-4 pt-4')}>
        {sections.map(([id, screen]) => (
          <Section
            key={id}
            id={id}
            screen={screen}
            onSettled={() => setSettled((known) => (known.includes(id) ? known : [...known, id]))}
          />
        ))}
      </View>
    </Screen>
  );
}

function Section({ id, screen, onSettled }: { id: string; screen: FeedScreenDefinition; onSettled: () => void }) {
  const tw = useTailwind();
  const { openEvent, openFeed } = useNextNavigation();
  const { data, isLoading, isError, refetch } = useFeed(KALSHI_VENUE_ID, screen.tabs[0]!.feedId);
  const events = data?.pages[0]?.events.slice(0, SHOWN) ?? [];
  const settle = useEffectEvent(onSettled);
  useEffect(() => {
    if (!isLoading) settle();
  }, [isLoading]);
  return (
    <View testID={ids.section(id)}>
      <SectionTitle title={screen.selectionLabel} onPress={() => openFeed(id)} testID={ids.sectionHeader(id)} />
      {events.map((event) => (
        <PredictEventCard key={event.id} event={event} onPress={openEvent} />
      ))}
      {events.length > 0 ? null : isLoading ? (
        <FeedLoading testID={ids.sectionLoading(id)} />
      ) : isError ? (
        <FeedError onRetry={refetch} testID={ids.sectionError(id)} retryTestID={ids.sectionRetry(id)} />
      ) : (
        <Text
          variant={TextVariant.BodyMd}
          color={TextColor.TextAlternative}
          style={tw('py-6')}
          testID={ids.sectionEmpty(id)}
        >
          {strings('predict.next.nothing')}
        </Text>
      )}
    </View>
  );
}
