export { HeaderSearch as default, HeaderSearchVariant } from '@nembra/design-system';
