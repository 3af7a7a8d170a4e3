import { FontWeight, Text, TextVariant, Touchable, useTailwind } from '@nembra/design-system';
import { PredictEventValues } from '@nembra/predict-controller';
import { useQuery } from '@tanstack/react-query';
import { ScrollView, View } from 'react-native';
import { strings } from '~/locales/i18n';
import { resolvePredictFilterLabel } from '../feeds/marketFilters';
import { PREDICT_FEED_REGISTRY } from '../feeds/registry';
import { useOpenFeed } from '../frame/useOpenFeed';
import { predictFilterOptionsOptions } from '../queries/predictQueries';
import { PredictHomeSelectorsIDs } from '../testIds';
import { splitIntoRows } from './arrange';
import { SectionTitle } from './SectionTitle';

const ROWS = 2;
const SUBJECTS = PREDICT_FEED_REGISTRY.trending.tabs[0]!.filters.dynamic!;

/** The most popular topics of the day. Each is a filter of the trending feed. */
export function PopularTodaySection() {
  const tw = useTailwind();
  const openFeed = useOpenFeed();
  const { data: subjects = [] } = useQuery(predictFilterOptionsOptions(SUBJECTS));
  if (subjects.length === 0) return null;
  return (
    <View style={tw('pb-6')} testID={PredictHomeSelectorsIDs.POPULAR_TODAY_SECTION}>
      <SectionTitle title={strings('predict.home.popular_today')} testID="predict-home-popular-today-header" />
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        style={tw('-mx-6')}
        contentContainerStyle={tw('flex-col gap-2 px-6')}
      >
        {splitIntoRows(subjects, ROWS).map((row) => (
          <View key={row[0]?.id} style={tw('flex-row gap-2')}>
            {row.map((subject) => (
              <Touchable
                key={subject.id}
                onPress={() =>
                  openFeed({
                    feedId: 'trending',
                    filterId: subject.id,
                    entryPoint: PredictEventValues.ENTRY_POINT.HOME_SECTION,
                  })
                }
                style={tw('min-h-11 justify-center rounded-full bg-muted px-4')}
                pressedStyle={tw('bg-background-muted-pressed')}
                testID={`predict-home-popular-today-${subject.id}`}
              >
                <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
                  {resolvePredictFilterLabel(subject)}
                </Text>
              </Touchable>
            ))}
          </View>
        ))}
      </ScrollView>
    </View>
  );
}
