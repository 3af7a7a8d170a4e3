import { TabEmptyState, type TabEmptyStateProps } from '@nembra/design-system';
import { strings } from '~/locales/i18n';

export type CollectiblesEmptyStateProps = Pick<
  TabEmptyStateProps,
  'onAction' | 'actionButtonProps' | 'twClassName' | 'testID'
>;

export function CollectiblesEmptyState(props: CollectiblesEmptyStateProps) {
  return (
    <TabEmptyState
      description={strings('wallet.no_collectibles')}
      actionButtonText={strings('wallet.add_collectibles')}
      {...props}
    />
  );
}
