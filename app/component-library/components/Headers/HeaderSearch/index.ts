export { HeaderSearch, HeaderSearchVariant } from '@nembra/design-system';
