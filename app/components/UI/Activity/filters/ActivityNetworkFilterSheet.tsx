import { AvatarIcon, AvatarNetwork } from '@nembra/design-system';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { createNavigationDetails } from '~/util/navigation/navUtils';
import { FilterType } from '../analytics';
import { ActivityScreenSelectorsIDs } from '../testIds';
import { FilterOptionSheet } from './FilterOptionSheet';
import { ALL_NETWORKS_FILTER_VALUE, useNetworkFilterOptions } from './useNetworkFilterOptions';

export const createActivityNetworkFilterNavDetails = createNavigationDetails(
  RouteNames.MODAL.ROOT_MODAL_FLOW,
  RouteNames.SHEET.ACTIVITY_NETWORK_FILTER,
);

export function ActivityNetworkFilterSheet() {
  const networks = useNetworkFilterOptions().map(({ id, name, imageSource }) => ({
    value: id,
    label: name,
    avatar: <AvatarNetwork name={name} src={imageSource} size="md" />,
  }));
  const all = {
    value: ALL_NETWORKS_FILTER_VALUE,
    label: strings('activity.filters.all_networks'),
    avatar: <AvatarIcon iconName="Global" shape="square" size="md" />,
  };
  return (
    <FilterOptionSheet
      title={strings('activity.filters.network_title')}
      filterType={FilterType.Network}
      options={[all, ...networks]}
      testID={ActivityScreenSelectorsIDs.NETWORK_FILTER_SHEET}
      optionTestIdPrefix={ActivityScreenSelectorsIDs.NETWORK_FILTER_OPTION_PREFIX}
    />
  );
}
