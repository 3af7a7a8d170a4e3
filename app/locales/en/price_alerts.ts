export const priceAlertsTexts = {
  moves_up_summary: 'Rises by {{percent}}%',
  moves_down_summary: 'Falls by {{percent}}%',
  period_recurrence: '{{period}} · {{recurrence}}',
  period_1h_short: 'In an hour',
  period_24h_short: 'In a day',
  recurring: 'Every time',
  once_label: 'Once',
  save_error: 'The alert was not saved. Try again.',
  delete_success: 'Alert deleted',
  delete_error: 'The alert was not deleted. Try again.',
  toggle_error: 'The alert was not changed. Try again.',
} as const;
