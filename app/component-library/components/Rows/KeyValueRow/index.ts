export { ButtonIconSizes as TooltipSizes } from '../../Buttons/ButtonIcon';
export { IconSize as IconSizes } from '../../Icons/Icon';
export { KeyValueRow } from './KeyValueRow';
export { KeyValueRowStubs } from './stubs';
export {
  KeyValueRowFieldIconSides,
  type KeyValueRowProps,
  KeyValueRowSectionAlignments,
} from './types';
