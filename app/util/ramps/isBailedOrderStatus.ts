import { RampsOrderStatus } from '@nembra/ramps-controller';

const BAILED: readonly string[] = [RampsOrderStatus.Precreated, RampsOrderStatus.IdExpired];

/** Whether a provider has let the user go before anything was paid. One that does not say may have the money. */
export const isBailedOrderStatus = (status: string): boolean => BAILED.includes(status);
