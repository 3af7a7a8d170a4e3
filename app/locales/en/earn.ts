export const earnTexts = {
  earn_a_percentage_bonus: 'Earn a bonus of {{percentage}}% a year',
  cash: { title: 'Cash', description: 'Dollars in your wallet, ready to be sent or spent.' },
  kusd_claim: { title: 'Claim your bonus' },
  kusd_conversion: {
    title: 'Convert to kUSD',
    get_kusd: 'Get kUSD',
    buy_kusd: 'Buy kUSD',
    max: 'Max',
    close: 'Close',
    token_page: 'Turn {{symbol}} into kUSD',
    convert_all: 'Convert all {{symbol}}',
    convert_some: 'Choose how much {{symbol}} to convert',
    not_begun: "This couldn't be started. Try again.",
    rate: 'Rate',
    rate_value: '1 {{symbol}} = {{rate}}',
    toast: {
      in_progress: 'Converting to kUSD',
      success: 'Your kUSD is here',
      failed: 'Not converted to kUSD',
      failed_text: 'See Activity for what became of it.',
    },
    education: {
      title: 'One dollar for all you do',
      description:
        'kUSD stands for one US dollar. Turn your stablecoins into it, and hold it with a bonus of {{percentage}}% a year. You can exchange it back whenever you like.',
      primary_button: 'Continue',
      secondary_button: 'Not now',
    },
  },
  service_interruption_banner: {
    maintenance_message: 'Staking and lending are not available for now. What you have staked or lent is safe.',
  },
} as const;
