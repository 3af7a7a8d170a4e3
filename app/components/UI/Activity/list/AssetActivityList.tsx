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

/** The activity of one asset, given by its CAIP-19 id. `header` takes the rest of the asset's page. */
export function AssetActivityList({ assetId, ...list }: { assetId: string } & Omit<ActivityListProps, 'matches'>) {
  const chainId = getChainIdOfAsset(assetId);
  const isNewer = useSelector(selectIsActivityRedesignEnabled);
  const matches = useCallback((item: ActivityItem) => activityMatchesAssetId(item, assetId), [assetId]);
  return (
    <ActivityList
      key={assetId}
      matches={matches}
      chainId={chainId}
      isOfTokens
      location={TransactionDetailLocation.AssetDetails}
      emptyState={
        <TabEmptyState
          testID={ActivityScreenSelectorsIDs.EMPTY_STATE}
          twClassName="self-center py-6"
          description={strings('activity.empty_asset')}
        />
      }
      // The older layout is also used when outside services are off, so the list may be incomplete.
      footer={isNonEvmChainId(chainId) || !isNewer ? <FullHistoryLink chainId={chainId} /> : undefined}
      {...list}
    />
  );
}
