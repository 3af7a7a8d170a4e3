import { Skeleton, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { PREDICT_THE_PITCH_PORTFOLIO_TEST_IDS as ids } from './testIds';

export function PredictThePitchPortfolioSkeleton({ rowCount }: { rowCount: number }) {
  const tw = useTailwind();
  return (
    <View testID={ids.LOADING}>
      {Array.from({ length: rowCount }, (_, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the placeholders are all alike
        <View key={index} style={tw('min-h-18 flex-row items-center gap-4')}>
          <Skeleton height={40} width={40} style={tw('rounded-full')} />
          <View style={tw('flex-1 gap-1')}>
            <Skeleton height={18} width="100%" />
            <Skeleton height={16} width="70%" />
          </View>
          <View style={tw('items-end gap-1')}>
            <Skeleton height={18} width={64} />
            <Skeleton height={16} width={48} />
          </View>
        </View>
      ))}
    </View>
  );
}

export const PredictThePitchCampaignPortfolioSkeleton = () => <PredictThePitchPortfolioSkeleton rowCount={5} />;
