export { HeaderRoot } from '@nembra/design-system';
