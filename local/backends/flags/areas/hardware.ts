/** Connects Ledger devices through their maker's kit. */
export const hardwareFlags = { ledgerDmk: true };
