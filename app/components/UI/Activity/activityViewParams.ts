import { ActivityTypeFilter, toTypeFilter } from './filters/typeFilter';

export type ActivityViewParams = {
  initialTypeFilter?: string;
  initialPerpsFilter?: string;
  redirectToOrders?: boolean;
  entryPoint?: string;
};

/** The filter with which the screen opens. */
export const readType = ({ initialTypeFilter, redirectToOrders }: ActivityViewParams) =>
  redirectToOrders ? ActivityTypeFilter.BuySell : toTypeFilter(initialTypeFilter);
