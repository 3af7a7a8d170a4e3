export type MoneyNembraCardMode = 'loading' | 'manage' | 'link' | 'verifying' | 'upsell';

export type MoneyNembraCardState = {
  /** Whether the card's state has been read. */
  isCardStateResolved: boolean;
  isCardLinkedToMoneyAccount: boolean;
  isCardholder: boolean;
  isCardAuthenticated: boolean;
  isCardVerified: boolean;
  isResidencyBlocked: boolean;
  isMoneyAccountVisible: boolean;
  /** The requirements that can be checked before the issuer has been asked. */
  hasMoneyAccountBaseRequirements: boolean;
  hasMoneyAccountRequirements: boolean;
};

/** What the card section shows. Undefined hides the section. */
export function deriveMoneyNembraCardMode(state: MoneyNembraCardState): MoneyNembraCardMode | undefined {
  const { isCardholder, isCardAuthenticated, isMoneyAccountVisible } = state;
  const ifVisible = (mode: MoneyNembraCardMode) => (isMoneyAccountVisible ? mode : undefined);
  if (!state.isCardStateResolved) return ifVisible('loading');
  if (state.isCardLinkedToMoneyAccount) return 'manage';
  // The country of residence is known only after the sign-in.
  if (isCardholder && !isCardAuthenticated) return state.hasMoneyAccountBaseRequirements ? 'link' : undefined;
  if (state.isResidencyBlocked) return undefined;
  if (isCardholder || (isCardAuthenticated && state.isCardVerified)) {
    return state.hasMoneyAccountRequirements ? 'link' : undefined;
  }
  return ifVisible(isCardAuthenticated ? 'verifying' : 'upsell');
}
