export { DEFAULT_TEXT_COLOR, DEFAULT_TEXT_VARIANT } from './constants';
export { getFontFamily } from './getFontFamily';
export { Text as default } from './Text';
export * from './types';
