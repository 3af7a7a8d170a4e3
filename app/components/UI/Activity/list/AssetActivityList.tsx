import { type ActivityItem, activityMatchesAssetId } from '@nembra/activity-formatting';
import { TabEmptyState } from '@nembra/design-system';
import { getChainIdOfAsset, isNonEvmChainId } from '@nembra/primitives';
import { useCallback } from 'react';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { selectIsActivityRedesignEnabled } from '~/selectors/featureFlagController/activityRedesign';
import { TransactionDetailLocation } from '../analytics';
import { ActivityScreenSelectorsIDs } from '../testIds';
import { ActivityList, type ActivityListProps } from './ActivityList';
import { FullHistoryLink } from './FullHistoryLink';

/** What has happened with one asset, given by its CAIP-19 id. The rest of its page goes into `header`. */
export function AssetActivityList({ assetId, ...list }: { assetId: string } & Omit<ActivityListProps, 'matches'>) {
  const chainId = getChainIdOfAsset(assetId);
  const isNewer = useSelector(selectIsActivityRedesignEnabled);
  const matches = useCallback((item: ActivityItem) => activityMatchesAssetId(item, assetId), [assetId]);
  return (
    <ActivityList
      key={assetId}
      matches={matches}
      isOfTokens
      location={TransactionDetailLocation.AssetDetails}
      emptyState={
        <TabEmptyState
          testID={ActivityScreenSelectorsIDs.EMPTY_STATE}
          twClassName="self-center py-6"
          description={strings('activity.empty_asset')}
        />
      }
      // The older list is also that of who lets no service be asked.
      footer={isNonEvmChainId(chainId) || !isNewer ? <FullHistoryLink chainId={chainId} /> : undefined}
      {...list}
    />
  );
}
