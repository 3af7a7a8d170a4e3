/**
 * Test ids for this feature's views, with `as const` keeping each one a literal type.
 */
export const TokenSecuritySelectorsIDs = {
  ENTRY: 'token-security-entry',
  BADGE: 'token-security-badge',
  PAGE: 'security-trust-page',
  PAGE_VERDICT: 'security-trust-verdict',
  SHEET: 'security-badge-sheet',
  SHEET_PROCEED: 'security-badge-sheet-proceed',
  SHEET_CLOSE: 'security-badge-sheet-close',
} as const;
