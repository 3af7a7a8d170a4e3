import { TabEmptyState } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

type Props = { onRetry: () => void; testID?: string; retryTestID?: string };

/** Says that the data could not be loaded, and offers to try again. */
export function FailureNote({ onRetry, testID, retryTestID }: Props) {
  return (
    <TabEmptyState
      testID={testID}
      twClassName="self-center py-12"
      description={strings('social_leaderboard.failed')}
      actionButtonText={strings('social_leaderboard.try_again')}
      onAction={onRetry}
      actionButtonProps={{ testID: retryTestID }}
    />
  );
}
