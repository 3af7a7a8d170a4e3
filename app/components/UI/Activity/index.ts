export { ActivityView } from './ActivityView';
export {
  ACTIVITY_DETAIL_EVENTS,
  ActivityScreenEntryPoint,
  ActivityScreenInteractionType,
  ActivityScreenTabName,
  FILTER_EVENTS,
  FilterLocation,
  FilterType,
  getMonetizedPrimitive,
  TransactionDetailLocation,
  trackActivityDetailsOpened,
  trackActivityScreenViewed,
  useTrackFilterClicked,
} from './analytics';
export { ActivityDetailsBlockExplorerButton } from './details/ActivityDetailsBlockExplorerButton';
export { ActivityDetailsStandardTemplate } from './details/ActivityDetailsStandardTemplate';
export { ActivityDetailsTemplateFrame } from './details/ActivityDetailsTemplateFrame';
export {
  ActivityDetailsAccountValue,
  ActivityDetailsNetworkValue,
  ActivityDetailsTransactionId,
  useActivityNetworkName,
} from './details/cells';
export { ActivityDetailsAmountHeader } from './details/heroes';
export { ActivityTypeFilter, PerpsActivityFilter } from './filters/typeFilter';
export { ActivityList, type ActivityListProps } from './list/ActivityList';
export { AssetActivityList } from './list/AssetActivityList';
export { getActivityDetailsRoute, navigateToTransactionDetails } from './navigation';
export { TransactionDetailsHero } from './pay/TransactionDetailsHero';
export { useSpeedUpCancelActions } from './replace/useSpeedUpCancelActions';
export { ActivityListItemRow } from './row/ActivityListItemRow';
export { ListItem } from './row/ListItem';
export { describeOwnTransaction } from './source/describeOwnTransaction';
export { useActivity } from './source/useActivity';
export { describeMint, shortenAddress, useAddressNames } from './source/useAddressNames';
export { useIsContractUnverified } from './source/useUnverifiedToken';
export type * from './tables';
export { ActivityDetailsSelectorsIDs } from './testIds';
