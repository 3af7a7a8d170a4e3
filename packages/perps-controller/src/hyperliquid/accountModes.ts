/** The exchange's names for how an account holds its money. */
export type HyperLiquidAbstractionMode =
  'unifiedAccount' | 'portfolioMargin' | 'disabled' | 'dexAbstraction' | 'default';

/** The codes with which a signed action switches the mode. The other modes have none. */
export const HL_ABSTRACTION_WIRE = { disabled: 'i', unifiedAccount: 'u', portfolioMargin: 'p' } as const;

/** The mode that the app sets. */
export const HL_UNIFIED_ACCOUNT_MODE = 'unifiedAccount';

/** Whether spot USDC counts towards the perps balance. */
export function hyperLiquidModeFoldsSpot(mode: HyperLiquidAbstractionMode | undefined | null): boolean {
  return mode === 'unifiedAccount' || mode === 'portfolioMargin';
}

/** Whether the switch to a unified account is postponed because the user may not be asked to sign now. */
export function shouldDeferUnifiedAccountSetup(
  mode: HyperLiquidAbstractionMode | undefined | null,
  isSigningAllowed?: boolean,
): boolean {
  return !isSigningAllowed && Boolean(mode) && !hyperLiquidModeFoldsSpot(mode);
}
