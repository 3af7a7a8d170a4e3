// The types of the assets state, which the assets controller writes and its views read.

export type * from './shellTypes';
export type * from './types';
