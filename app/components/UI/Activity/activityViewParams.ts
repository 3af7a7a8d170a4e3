import { ActivityTypeFilter, toTypeFilter } from './filters/typeFilter';

export type ActivityViewParams = {
  initialTypeFilter?: string;
  initialPerpsFilter?: string;
  redirectToOrders?: boolean;
  entryPoint?: string;
};

/** What a visit is to show first. */
export const readType = ({ initialTypeFilter, redirectToOrders }: ActivityViewParams) =>
  redirectToOrders ? ActivityTypeFilter.BuySell : toTypeFilter(initialTypeFilter);
