import type * as Developer from './routes';

export const DEVELOPER_SCREENS: typeof Developer.DEVELOPER_SCREENS = {};
export const DEVELOPER_ROWS: typeof Developer.DEVELOPER_ROWS = [];
