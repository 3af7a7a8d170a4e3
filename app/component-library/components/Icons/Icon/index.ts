export { DEFAULT_ICON_COLOR, DEFAULT_ICON_SIZE } from './constants';
export { Icon as default } from './Icon';
export * from './types';
