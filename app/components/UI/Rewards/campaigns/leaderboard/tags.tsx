import { Tag, TagSeverity } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

/** Marks an entry that cannot win yet. */
export const PendingTag = ({ testID }: { testID?: string }) => (
  <Tag testID={testID}>{strings('rewards.ondo_campaign_leaderboard.pending')}</Tag>
);

/** Marks an entry that can no longer win. */
export const IneligibleTag = ({ testID }: { testID?: string }) => (
  <Tag severity={TagSeverity.Warning} testID={testID}>
    {strings('rewards.ondo_campaign_leaderboard.ineligible')}
  </Tag>
);
