export { privacyReducer } from './privacyReducer';
export type * from './types';
