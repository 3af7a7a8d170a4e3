export const earnTexts = {
  service_interruption_banner: {
    maintenance_message: 'Earning is not available for now. What you have staked or lent is safe.',
  },
} as const;
