export { FilterButton as default } from '@nembra/design-system';
