/*
 * Renders one scrolling tab of Explore, whose sections share a refresh signal. A pull calls
 * `onRefresh`, and the sections receive `refresh` to reload their own feeds. When the section list
 * finds all of them empty, it shows a fallback that explains the reason and offers a way on.
 */
import { TabEmptyState, useTailwind } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { RefreshControl, ScrollView } from 'react-native';
import { useSelector } from 'react-redux';
import type { RefreshSignal } from '~/components/UI/Trending';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { useExploreRefresh } from '../tabs/useExploreRefresh';
import { type ExploreSection, ExploreSectionList } from './ExploreSectionList';

type Props = {
  /**
   * A function, because the signal exists only inside the column. It runs on each render, so its
   * section keys must stay the same between calls or the sections would remount.
   */
  sections: (refresh: RefreshSignal) => readonly ExploreSection[];
  testID: string;
};

/** One tab of Explore: its sections, which pull-to-refresh reloads. */
export function ExploreColumn({ sections, testID }: Props) {
  const tw = useTailwind();
  // The fallback's retry uses the same `onRefresh` as the pull gesture, so both reload the tab in
  // the same way.
  const { refresh, refreshing, onRefresh } = useExploreRefresh();
  return (
    <ScrollView
      testID={testID}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={tw('px-6 pb-8 pt-2')}
      refreshControl={<RefreshControl refreshing={refreshing} onRefresh={onRefresh} />}
    >
      <ExploreSectionList sections={sections(refresh)} fallback={<NothingThere onRetry={onRefresh} />} />
    </ScrollView>
  );
}

/**
 * The reason is picked in order: the switched-off setting, then a missing connection, then a
 * failed load.
 */
function NothingThere({ onRetry }: { onRetry: () => void }) {
  const { navigate } = useNavigation<NavigationReference>();
  const mayAsk = useSelector(selectBasicFunctionalityEnabled);
  const isOffline = useSelector(selectIsOffline);
  const props = { twClassName: 'self-center py-12', testID: 'explore-nothing-there' };
  // This check comes first, so the setting is named even when the device is also offline. The
  // button opens the sheet for that setting instead of retrying.
  if (!mayAsk) {
    return (
      <TabEmptyState
        {...props}
        description={strings('trending.switched_off')}
        actionButtonText={strings('trending.switch_on')}
        onAction={() => navigate(RouteNames.MODAL.ROOT_MODAL_FLOW, { screen: RouteNames.SHEET.BASIC_FUNCTIONALITY })}
      />
    );
  }
  // Being offline changes only the text; the retry button stays the same.
  return (
    <TabEmptyState
      {...props}
      description={strings(isOffline ? 'trending.offline' : 'trending.load_failed')}
      actionButtonText={strings('trending.try_again')}
      onAction={onRetry}
    />
  );
}
