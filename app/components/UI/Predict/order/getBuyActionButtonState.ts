type Situation = {
  /** The choice of what pays has just been opened or closed. */
  isPaymentSelectorNavigationLocked: boolean;
  isBannerActive: boolean;
  isChangePaymentMode: boolean;
  isAddFundsMode: boolean;
  isRetrying: boolean;
  hasPreview: boolean;
  canPlaceBet: boolean;
};

/** Whether the button of the sheet can be pressed, and whether it looks like it. */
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
