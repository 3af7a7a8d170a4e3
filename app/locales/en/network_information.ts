export const networkInformationTexts = {
  unknown_network: 'Unknown network',
} as const;
