/** Ledger devices are reached through their maker's kit. */
export const hardwareFlags = { ledgerDmk: true };
