/** These texts belong to the section of the money account. */
export const kusdTexts = {
  toasts: {
    deposit_pending: 'Adding {{amount}} to your money',
    deposit_success: '{{amount}} added to your money',
    deposit_failed: '{{amount}} could not be added to your money',
    withdraw_pending: 'Taking out {{amount}}',
    withdraw_success: '{{amount}} taken out',
    withdraw_failed: '{{amount}} could not be taken out',
    withdraw_to: 'To {{destination}}',
    withdraw_fallback_destination: 'your account',
  },
  convert_stablecoins: {
    title: 'Convert your stablecoins',
    description_prefix: 'Turn the dollars that you have into kUSD and earn a ',
    description_bonus: '{{percentage}}% bonus',
    description_suffix: ' on it.',
    tag_dollar: 'One kUSD is one dollar',
    tag_same_network: 'Stays on its network',
    tag_any_time: 'No fixed term',
    tag_own_keys: 'Your keys',
    button: 'Convert to kUSD',
  },
} as const;
