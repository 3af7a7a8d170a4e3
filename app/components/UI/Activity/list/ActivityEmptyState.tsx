import { TabEmptyState } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useStore } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { openReceive } from '~/screens/Accounts';
import type { RootState } from '~/store/types';
import { ActivityScreenSelectorsIDs } from '../testIds';

export const ActivityEmptyStateAction = { ClearFilters: 'show_all', Receive: 'receive' } as const;

/** `onClearFilters` is passed if the filters hide all items; otherwise there is no activity yet. */
export function ActivityEmptyState({ onClearFilters }: { onClearFilters?: () => void }) {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const { description, action } = getActivityEmptyState({ isFiltered: onClearFilters !== undefined });
  const receive = () => openReceive(navigate, store.getState());
  return (
    <TabEmptyState
      testID={ActivityScreenSelectorsIDs.EMPTY_STATE}
      twClassName="self-center py-12"
      description={description}
      actionButtonText={strings(`activity.${action}`)}
      onAction={onClearFilters ?? receive}
    />
  );
}

export function getActivityEmptyState({ isFiltered }: { isFiltered: boolean }) {
  return isFiltered
    ? { description: strings('activity.nothing_found'), action: ActivityEmptyStateAction.ClearFilters }
    : { description: strings('activity.empty'), action: ActivityEmptyStateAction.Receive };
}
