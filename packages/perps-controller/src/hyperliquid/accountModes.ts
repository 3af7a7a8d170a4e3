/** How an account of the exchange holds its money, as the exchange names it. */
export type HyperLiquidAbstractionMode =
  'unifiedAccount' | 'portfolioMargin' | 'disabled' | 'dexAbstraction' | 'default';

/** The letters by which an order's signer switches the mode. The other modes have none. */
export const HL_ABSTRACTION_WIRE = { disabled: 'i', unifiedAccount: 'u', portfolioMargin: 'p' } as const;

/** The mode that the app sets up. */
export const HL_UNIFIED_ACCOUNT_MODE = 'unifiedAccount';

/** Whether spot dollars count as money for perpetuals. */
export function hyperLiquidModeFoldsSpot(mode: HyperLiquidAbstractionMode | undefined | null): boolean {
  return mode === 'unifiedAccount' || mode === 'portfolioMargin';
}

/** Whether setting up the unified account waits, because the user may not be asked to sign for it now. */
export function shouldDeferUnifiedAccountSetup(
  mode: HyperLiquidAbstractionMode | undefined | null,
  isSigningAllowed?: boolean,
): boolean {
  return !isSigningAllowed && Boolean(mode) && !hyperLiquidModeFoldsSpot(mode);
}
