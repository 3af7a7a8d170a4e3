import { RampsOrderStatus } from '@nembra/ramps-controller';

const BAILED: readonly string[] = [RampsOrderStatus.Precreated, RampsOrderStatus.Unknown, RampsOrderStatus.IdExpired];

/** Whether a provider has let the user go before anything was paid. */
export const isBailedOrderStatus = (status: string): boolean => BAILED.includes(status);
