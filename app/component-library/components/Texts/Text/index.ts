export { DEFAULT_TEXT_COLOR, DEFAULT_TEXT_VARIANT } from './constants';
export { getFontFamily } from './getFontFamily';
export { Text } from './Text';
export { TextColor, type TextProps, TextVariant } from './types';
