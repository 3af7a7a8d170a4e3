/*
 * Offers the names of the developer routes with nothing behind them. The type-only import is
 * erased when compiled, so it doesn't pull the real screens into the bundle.
 */
import type * as Developer from './routes';

export const DEVELOPER_SCREENS: typeof Developer.DEVELOPER_SCREENS = {};
/**
 * The cast to never fits any return type, so null passes whatever the real component returns.
 */
export const DeveloperRows: typeof Developer.DeveloperRows = () => null as never;
