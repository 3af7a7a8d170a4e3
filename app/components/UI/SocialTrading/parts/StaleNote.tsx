import { BannerAlert } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

/** Shown above earlier data when a refresh has failed. */
export function StaleNote({ onRetry, testID }: { onRetry: () => void; testID?: string }) {
  return (
    <BannerAlert
      severity="warning"
      description={strings('social_leaderboard.failed')}
      actionButtonLabel={strings('social_leaderboard.try_again')}
      actionButtonOnPress={onRetry}
      testID={testID}
    />
  );
}
