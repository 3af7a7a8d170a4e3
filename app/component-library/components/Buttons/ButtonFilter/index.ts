export { FilterButton } from '@nembra/design-system';
