/*
 * Serves the 'older' folder of the simulated phone's disk, with its file names as keys.
 */
import { diskFolder } from '~/platform/simulated-phone';
import type { OlderStorage } from './types';

export type { OlderStorage } from './types';

const { names, read, remove } = diskFolder('older');

export const olderStorage: OlderStorage = { keys: names, read, remove };
