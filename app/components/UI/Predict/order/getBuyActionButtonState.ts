type Situation = {
  /** True for a moment after the list of payment methods was opened or closed. */
  isPaymentSelectorNavigationLocked: boolean;
  isBannerActive: boolean;
  isChangePaymentMode: boolean;
  isAddFundsMode: boolean;
  isRetrying: boolean;
  hasPreview: boolean;
  canPlaceBet: boolean;
};

/** Whether the button is disabled, and whether it looks disabled. */
export function getBuyActionButtonState({
  isPaymentSelectorNavigationLocked,
  isBannerActive,
  isChangePaymentMode,
  isAddFundsMode,
  isRetrying,
  hasPreview,
  canPlaceBet,
}: Situation): { disabled: boolean; reducedOpacity: boolean } {
  if (isPaymentSelectorNavigationLocked) return { disabled: true, reducedOpacity: true };
  if (isBannerActive) return { disabled: isRetrying || !hasPreview, reducedOpacity: !hasPreview };
  if (isChangePaymentMode || isAddFundsMode) return { disabled: false, reducedOpacity: false };
  return { disabled: !canPlaceBet, reducedOpacity: !canPlaceBet };
}
