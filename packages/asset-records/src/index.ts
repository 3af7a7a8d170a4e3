/** The types in which assets, balances and prices are stored. */

export type * from './shellTypes';
export type * from './types';
