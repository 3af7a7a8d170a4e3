export * from './BaseText';
export { BaseText as default } from './BaseText';
