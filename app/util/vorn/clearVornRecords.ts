import { KVStore } from '../storage';

/** Erases what this phone has stored about the programme: orders, purchases and claims, by the wallet's address. */
export const clearVornRecords = (): void => new KVStore('VORN_').clear();
