export { BaseInput, INPUT_TEST_ID } from './BaseInput';
export type * from './types';
