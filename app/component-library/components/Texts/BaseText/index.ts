export type { BaseTextProps } from './BaseText';
export { BaseText } from './BaseText';
