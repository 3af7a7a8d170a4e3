export * from '~/selectors/navigation';
export * from './navigationReducer';
export type * from './types';
