// The shapes in which assets are kept: what the assets controller writes and its views read.

export type * from './shellTypes';
export type * from './types';
