export { type Option, OptionPickerSheet, type OptionPickerSheetProps, OptionsSheet } from './OptionPickerSheet';
export { type Overlay, useOverlay } from './useOverlay';
