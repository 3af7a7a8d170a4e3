import { FontWeight, ProgressRuler, Text, TextColor, TextVariant, useTailwind } from '@nembra/design-system';
import { formatTokenQuantity } from '@nembra/primitives';
import { View } from 'react-native';
import { locale, strings } from '~/locales/i18n';
import type { VornCommunityProgress } from './getCommunityProgress';

type CommunityRulerProps = {
  progress: VornCommunityProgress;
  /** Formatted, and masked in privacy mode. */
  volume: string;
  volumeTestID?: string;
};

/** The community's progress towards its next level. */
export function CommunityRuler({ progress, volume, volumeTestID }: CommunityRulerProps) {
  const tw = useTailwind();
  const { nextLevel, nextThreshold } = progress;
  return (
    <View style={tw('gap-1')}>
      <ProgressRuler
        progress={progress.progress}
        ticksPerField={10}
        accessibilityLabel={strings('ecosystem.performance.to_next')}
      />
      <View style={tw('flex-row flex-wrap justify-between gap-x-4')}>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative} testID={volumeTestID}>
          <Text variant={TextVariant.BodySm} fontWeight={FontWeight.Medium}>
            {volume}
          </Text>
          {` ${strings('ecosystem.performance.volume')}`}
        </Text>
        <Text variant={TextVariant.BodySm} color={TextColor.TextAlternative}>
          {nextLevel && nextThreshold
            ? strings('ecosystem.performance.next_at', {
                level: nextLevel,
                amount: formatTokenQuantity(nextThreshold, locale, 0),
              })
            : progress.level && strings('ecosystem.performance.highest')}
        </Text>
      </View>
    </View>
  );
}
