export { TabEmptyState } from '@nembra/design-system';
