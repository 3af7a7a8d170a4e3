import { TabEmptyState } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

export const ErrorState = ({ onRetry }: { onRetry: () => void }) => (
  <TabEmptyState
    twClassName="self-center py-4"
    description={strings('whats_happening.failed')}
    actionButtonText={strings('whats_happening.try_again')}
    onAction={onRetry}
  />
);
