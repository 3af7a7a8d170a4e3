import { TabEmptyState } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useStore } from 'react-redux';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { openReceive } from '~/screens/Accounts';
import type { RootState } from '~/store/types';
import { ActivityScreenSelectorsIDs } from '../testIds';

/** With `onClearFilters` it is the filters that leave nothing; else nothing has happened yet. */
export function ActivityEmptyState({ onClearFilters }: { onClearFilters?: () => void }) {
  const { navigate } = useNavigation<NavigationReference>();
  const store = useStore<RootState>();
  const receive = () => openReceive(navigate, store.getState());
  return (
    <TabEmptyState
      testID={ActivityScreenSelectorsIDs.EMPTY_STATE}
      twClassName="self-center py-12"
      description={strings(onClearFilters ? 'activity.nothing_found' : 'activity.empty')}
      actionButtonText={strings(onClearFilters ? 'activity.show_all' : 'activity.receive')}
      onAction={onClearFilters ?? receive}
    />
  );
}
