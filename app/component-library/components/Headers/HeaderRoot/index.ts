export { HeaderRoot as default } from '@nembra/design-system';
