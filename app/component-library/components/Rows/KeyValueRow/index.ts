export { ButtonIconSizes as TooltipSizes } from '../../Buttons/ButtonIcon';
export { IconSize as IconSizes } from '../../Icons/Icon';
export { KeyValueRow as default } from './KeyValueRow';
export { KeyValueRowStubs } from './stubs';
export * from './types';
