export { sdkReducer } from './sdkReducer';
export type * from './types';
