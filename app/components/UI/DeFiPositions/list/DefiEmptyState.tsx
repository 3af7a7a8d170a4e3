/*
 * Draws the message for a list without positions, worded for a failed service or for an account
 * with none. The retry handler is passed on only in the unavailable case, even if the caller gave
 * one.
 */
import { TabEmptyState } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { DeFiTestIds } from '../testIds';

export type DefiEmptyStateProps = { isUnavailable?: boolean; onRetry?: () => void };

export function DefiEmptyState({ isUnavailable, onRetry }: DefiEmptyStateProps) {
  return (
    <TabEmptyState
      testID={DeFiTestIds.EMPTY_STATE}
      description={strings(isUnavailable ? 'defi_positions.unavailable' : 'defi_positions.empty')}
      actionButtonText={strings('homepage.try_again')}
      onAction={isUnavailable ? onRetry : undefined}
      twClassName="self-center py-4"
    />
  );
}
