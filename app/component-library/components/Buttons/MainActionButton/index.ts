export { MainActionButton as default } from '@nembra/design-system';
