export const swapsTexts = {
  market_price_unavailable: 'The market price is unavailable. Check what you get before you trade.',
} as const;
