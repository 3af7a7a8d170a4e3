/*
 * Keeps the type, perps, network and search filters in local state and folds them into one
 * predicate, `matches`, which the list applies to its items. The filter sheets open through
 * navigation and report a choice by calling the setters passed to them. Route parameters seed the
 * type and perps filters on mount and can replace them on a later visit. The search text takes two
 * paths: the field shows it at once, while the predicate sees it only after typing settles.
 */
import type { ActivityItem } from '@nembra/activity-formatting';
import { Box, Screen, SelectButton, Text, TextVariant } from '@nembra/design-system';
import { getChainIdOfAsset } from '@nembra/primitives';
import { useNavigation } from '@react-navigation/native';
import { useCallback, useEffect, useState } from 'react';
import { useSelector } from 'react-redux';
import { useSettled } from '~/hooks/useSettled';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { selectSelectedAccountGroupId } from '~/selectors/accountTreeController';
import { useParams } from '~/util/navigation/navUtils';
import { ActivityHeader } from './ActivityHeader';
import { type ActivityViewParams, readType } from './activityViewParams';
import { createActivityNetworkFilterNavDetails } from './filters/ActivityNetworkFilterSheet';
import { createActivityTypeFilterNavDetails } from './filters/ActivityTypeFilterSheet';
import { matchesSearch } from './filters/matchesSearch';
import { createPerpsActivityFilterNavDetails } from './filters/PerpsActivityFilterSheet';
import {
  ACTIVITY_TYPE_FILTER_LABEL_KEY,
  ActivityTypeFilter,
  matchesTypeFilter,
  PERPS_ACTIVITY_FILTER_LABEL_KEY,
  PerpsActivityFilter,
  toPerpsFilter,
  toTypeFilter,
} from './filters/typeFilter';
import { ALL_NETWORKS_FILTER_VALUE, useNetworkFilterOptions } from './filters/useNetworkFilterOptions';
import { ActivityEmptyState } from './list/ActivityEmptyState';
import { ActivityList } from './list/ActivityList';
import { useAddressNames } from './source/useAddressNames';
import { ActivityScreenSelectorsIDs } from './testIds';

/**
 * Delay before typed text reaches `matches`, so a quick burst of keystrokes doesn't refilter the
 * list each time.
 */
const TYPING_PAUSE_MS = 150;

/** The selected account's activity. */
export function ActivityView() {
  const { navigate } = useNavigation<NavigationReference>();
  const params = useParams<ActivityViewParams>();
  const groupId = useSelector(selectSelectedAccountGroupId);
  const getName = useAddressNames();
  const [type, setType] = useState(readType(params));
  const [perps, setPerps] = useState(toPerpsFilter(params.initialPerpsFilter));
  // Holds only the id, and keeps it even while no option matches; the filter applies again if that
  // network comes back.
  const [chosenNetwork, setNetwork] = useState(ALL_NETWORKS_FILTER_VALUE);
  // `undefined` means the search is closed, while an empty string means it is open with nothing
  // typed yet.
  const [search, setSearch] = useState<string>();
  // Not `useDeferredValue`: a list that recycles its rows fails when React renders it in the background.
  const words = useSettled(search ?? '', TYPING_PAUSE_MS);
  // The filter of a removed network is ignored.
  const network = useNetworkFilterOptions().find(({ id }) => id === chosenNetwork);
  const networkId = network?.id ?? ALL_NETWORKS_FILTER_VALUE;

  // The tab stays mounted, so a later visit passes its filter in new parameters.
  useEffect(() => {
    // Parameters with neither field leave the user's current filters alone. `initialPerpsFilter`
    // on its own doesn't get past this check.
    if (!params.initialTypeFilter && !params.redirectToOrders) return;
    setType(readType(params));
    // Replaced together with the type, so a perps choice from an earlier visit doesn't carry over.
    // Network and search stay as they were.
    setPerps(toPerpsFilter(params.initialPerpsFilter));
  }, [params]);

  // Gets a new identity only when a filter, the settled words or the names change. The text search
  // runs last, only for items that passed the other two checks.
  const matches = useCallback(
    (item: ActivityItem) =>
      matchesTypeFilter(item, { type, perps }) &&
      (networkId === ALL_NETWORKS_FILTER_VALUE || getChainsOf(item).includes(networkId)) &&
      matchesSearch(item, words, getName),
    [type, perps, networkId, words, getName],
  );

  // `perps` needs no test here, since its chip shows only under the Perps type, which already
  // counts as filtered. An open but empty search doesn't count.
  const isFiltered = type !== ActivityTypeFilter.All || network !== undefined || words !== '';
  const clearFilters = () => {
    setType(ActivityTypeFilter.All);
    setPerps(PerpsActivityFilter.All);
    setNetwork(ALL_NETWORKS_FILTER_VALUE);
    // Closes the search field; an empty string would leave it open.
    setSearch(undefined);
  };

  const header = (
    <Box twClassName="gap-4 px-6">
      <Text variant={TextVariant.HeadingLg} accessibilityRole="header">
        {strings('activity.title')}
      </Text>
      <Box twClassName="flex-row flex-wrap gap-2">
        <SelectButton
          testID={ActivityScreenSelectorsIDs.TYPE_FILTER_CHIP}
          onPress={() =>
            navigate(
              ...createActivityTypeFilterNavDetails({
                selected: type,
                // The sheet's value is converted before it is stored, because `type` is later used
                // to look up the chip's label.
                onSelect: (value) => setType(toTypeFilter(value)),
              }),
            )
          }
        >
          {strings(ACTIVITY_TYPE_FILTER_LABEL_KEY[type])}
        </SelectButton>
        {type === ActivityTypeFilter.Perps ? (
          <SelectButton
            testID={ActivityScreenSelectorsIDs.PERPS_FILTER_CHIP}
            onPress={() =>
              navigate(
                ...createPerpsActivityFilterNavDetails({
                  selected: perps,
                  onSelect: (value) => setPerps(toPerpsFilter(value)),
                }),
              )
            }
          >
            {strings(PERPS_ACTIVITY_FILTER_LABEL_KEY[perps])}
          </SelectButton>
        ) : null}
        <SelectButton
          testID={ActivityScreenSelectorsIDs.NETWORK_FILTER_CHIP}
          onPress={() =>
            navigate(...createActivityNetworkFilterNavDetails({ selected: networkId, onSelect: setNetwork }))
          }
        >
          {network?.name ?? strings('activity.filters.all_networks')}
        </SelectButton>
      </Box>
    </Box>
  );

  // The list's key makes it remount when the account group or a chip filter changes. The search
  // words are left out, so typing keeps the list mounted and reaches it through `matches`.
  return (
    <Screen
      testID={ActivityScreenSelectorsIDs.SAFE_AREA_VIEW}
      header={<ActivityHeader search={search} onSearch={setSearch} />}
      isScrollable={false}
      hasGutter={false}
    >
      <Box twClassName="flex-1" testID={ActivityScreenSelectorsIDs.LIST}>
        <ActivityList
          key={`${groupId}|${type}|${perps}|${networkId}`}
          matches={matches}
          chainId={network?.id}
          header={header}
          emptyState={<ActivityEmptyState onClearFilters={isFiltered ? clearFilters : undefined} />}
        />
      </Box>
    </Screen>
  );
}

/** A bridge belongs to both of its networks. */
function getChainsOf({ chainId, data }: ActivityItem): string[] {
  // An item on chain A whose destination asset is on chain B gives [A, B] and passes either
  // network filter. A destination on the same chain gives [A, A], which `includes` handles equally
  // well.
  const { assetId } = data.destinationToken ?? {};
  return assetId ? [chainId, getChainIdOfAsset(assetId)] : [chainId];
}
