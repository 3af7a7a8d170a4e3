export { SearchTextField } from '@nembra/design-system';
