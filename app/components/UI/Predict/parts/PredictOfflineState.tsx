import { Icon, IconColor, IconSize, TabEmptyState, useTailwind } from '@nembra/design-system';
import { View } from 'react-native';
import { strings } from '~/locales/i18n';

export const PREDICT_OFFLINE_TEST_IDS = { ERROR_STATE: 'predict-error-state' } as const;

/** Shown for a section that could not load; the other sections still work. */
export function PredictOfflineState({
  onRetry,
  description = strings('predict.error.description'),
  testID = PREDICT_OFFLINE_TEST_IDS.ERROR_STATE,
}: {
  onRetry: () => unknown;
  /** What cannot be read, where it is no market. */
  description?: string;
  testID?: string;
}) {
  const tw = useTailwind();
  return (
    <View style={tw('items-center py-8')} testID={testID}>
      <TabEmptyState
        icon={<Icon name="Warning" size={IconSize.Xl} color={IconColor.IconMuted} />}
        description={description}
        actionButtonText={strings('predict.error.retry')}
        onAction={() => void onRetry()}
        actionButtonProps={{ testID: `${testID}-retry` }}
      />
    </View>
  );
}
