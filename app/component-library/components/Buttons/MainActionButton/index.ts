export { MainActionButton } from '@nembra/design-system';
