/*
 * Exports the same names as `./index`, with functions that do nothing.
 */
import type * as TestMode from './index';

export const startCommandQueue: typeof TestMode.startCommandQueue = async () => {};
export const applyE2EPerpsControllerMocks: typeof TestMode.applyE2EPerpsControllerMocks = () => {};
