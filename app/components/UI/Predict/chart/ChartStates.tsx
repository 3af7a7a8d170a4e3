import { Skeleton, TabEmptyState, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';
import { CHART_HEIGHT } from './layOutChart';

/**
 * Shown instead of a chart without data. The venue's answer does not tell whether there are no prices or they could not
 * be read.
 */
export function ChartStates({
  isLoading,
  refetch,
  testID,
  retryTestID = `${testID}-retry`,
}: {
  isLoading: boolean;
  refetch: () => unknown;
  testID: string;
  retryTestID?: string;
}) {
  const tw = useTailwind();
  if (isLoading) return <Skeleton height={CHART_HEIGHT} />;
  return (
    <View style={[tw('items-center justify-center'), { height: CHART_HEIGHT }]} testID={testID}>
      <TabEmptyState
        description={strings('predict.chart.nothing')}
        actionButtonText={strings('predict.error.retry')}
        onAction={() => void refetch()}
        actionButtonProps={{ testID: retryTestID }}
      />
    </View>
  );
}
