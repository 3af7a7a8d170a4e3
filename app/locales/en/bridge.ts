export const bridgeTexts = {
  cancel: 'Cancel',
  custom: 'Custom',
  custom_slippage: 'Custom slippage',
  hardware_wallet_not_supported_solana:
    "This device can't sign trades on Solana. Choose another account, or a token of another network.",
  slippage: 'Slippage',
  slippage_confirm: 'Use this slippage',
  slippage_description: 'If the price falls further than this before the trade goes through, it is called off.',
  slippage_high: 'You could get up to {{percent}}% less than quoted.',
  slippage_less: 'Less slippage',
  slippage_more: 'More slippage',
  slippage_outside: 'Choose more than 0%, and no more than {{max}}%.',
} as const;
