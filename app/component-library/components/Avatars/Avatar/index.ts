export { Avatar as default } from './Avatar';
export * from './types';
