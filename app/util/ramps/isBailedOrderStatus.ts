import { RampsOrderStatus } from '@nembra/ramps-controller';

const BAILED: readonly string[] = [RampsOrderStatus.Precreated, RampsOrderStatus.IdExpired];

/**
 * Whether the user has left the provider's checkout before paying. An unknown status does not count: the user may have
 * paid.
 */
export const isBailedOrderStatus = (status: string): boolean => BAILED.includes(status);
