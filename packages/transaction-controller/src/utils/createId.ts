/*
 * Makes random ids from UUIDs, for batches as 16-byte hex.
 */
import type { Hex } from '@nembra/primitives';

export const createId = (): string => crypto.randomUUID();

export const createBatchId = (): Hex => `0x${crypto.randomUUID().replaceAll('-', '')}`;
