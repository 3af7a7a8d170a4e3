export const SlippageSelectorsIDs = {
  DEFAULT_SHEET: 'default-slippage-sheet',
  CUSTOM_SHEET: 'custom-slippage-sheet',
  VALUE: 'custom-slippage-value',
  CONFIRM_BUTTON: 'slippage-confirm-button',
  option: (id: string) => `slippage-option-${id}`,
} as const;
