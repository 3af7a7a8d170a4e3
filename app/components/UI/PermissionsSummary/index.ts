export type { SummaryAccount } from './AccountsConnectedList';
export { PermissionsSummary, type PermissionsSummaryProps, type SummaryNetwork } from './PermissionsSummary';
export { SiteHeading, type SiteHeadingProps } from './SiteHeading';
