import { RampsOrderStatus } from '@nembra/ramps-controller';

const BAILED: readonly string[] = [RampsOrderStatus.Precreated, RampsOrderStatus.Unknown, RampsOrderStatus.IdExpired];

/** Whether a checkout was left before anything was bought. */
export const isBailedOrderStatus = (status: string): boolean => BAILED.includes(status);
