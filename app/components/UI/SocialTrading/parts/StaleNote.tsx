import { BannerAlert } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

/** Stands above what was read before, when it could not be read anew. */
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
