import { TabEmptyState } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { WalletViewSelectorsIDs } from '../testIds';

export type TokensEmptyStateProps = {
  /** True when the list is empty because no network has answered. */
  isUnknown?: boolean;
  onRetry?: () => void;
};

export function TokensEmptyState({ isUnknown, onRetry }: TokensEmptyStateProps) {
  return (
    <TabEmptyState
      testID={WalletViewSelectorsIDs.TOKENS_EMPTY_STATE}
      description={isUnknown ? strings('wallet.tokens_unknown') : strings('wallet.tokens_empty')}
      actionButtonText={strings('homepage.try_again')}
      onAction={isUnknown ? onRetry : undefined}
      twClassName="self-center py-4"
    />
  );
}
