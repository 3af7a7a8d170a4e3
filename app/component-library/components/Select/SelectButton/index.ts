export { SelectButton as default, SelectButtonSize } from '@nembra/design-system';
