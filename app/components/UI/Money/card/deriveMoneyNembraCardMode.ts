export type MoneyNembraCardMode = 'loading' | 'manage' | 'link' | 'verifying' | 'upsell';

export type MoneyNembraCardState = {
  /** It is known whether there is a card, and whose. */
  isCardStateResolved: boolean;
  isCardLinkedToMoneyAccount: boolean;
  isCardholder: boolean;
  isCardAuthenticated: boolean;
  isCardVerified: boolean;
  isResidencyBlocked: boolean;
  isMoneyAccountVisible: boolean;
  /** What a link needs of the money account before the issuer has been asked. */
  hasMoneyAccountBaseRequirements: boolean;
  hasMoneyAccountRequirements: boolean;
};

/** What the card's section is about. Nothing: there is no such section. */
export function deriveMoneyNembraCardMode(state: MoneyNembraCardState): MoneyNembraCardMode | undefined {
  const { isCardholder, isCardAuthenticated, isMoneyAccountVisible } = state;
  const ifVisible = (mode: MoneyNembraCardMode) => (isMoneyAccountVisible ? mode : undefined);
  if (!state.isCardStateResolved) return ifVisible('loading');
  if (state.isCardLinkedToMoneyAccount) return 'manage';
  // Where they live is only known once they have signed in.
  if (isCardholder && !isCardAuthenticated) return state.hasMoneyAccountBaseRequirements ? 'link' : undefined;
  if (state.isResidencyBlocked) return undefined;
  if (isCardholder || (isCardAuthenticated && state.isCardVerified)) {
    return state.hasMoneyAccountRequirements ? 'link' : undefined;
  }
  return ifVisible(isCardAuthenticated ? 'verifying' : 'upsell');
}
