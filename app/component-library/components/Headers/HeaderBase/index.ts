export * from './HeaderBase';
export { HeaderBase as default } from './HeaderBase';
export * from './types';
