export { SelectButton, SelectButtonSize } from '@nembra/design-system';
