export const fiatOnRampAggregatorTexts = {
  checkout: {
    failed: 'The provider cannot be reached. Check your connection and try again.',
    open_app: 'Open another app?',
    open_app_description: 'The provider wants to go on in another app on this phone.',
    open: 'Open',
    stay: 'Stay here',
    try_again: 'Try again',
  },
  eligibility_failed_modal: {
    title: 'Where are you?',
    description: 'What can be bought depends on where you live, and that could not be found out.',
    choose_region: 'Choose a region',
  },
  error: 'Something went wrong',
  order_news: {
    cancelled: 'Order cancelled',
    completed: 'Order completed',
    failed: 'Order failed',
    pending: 'Order under way',
  },
  payment_method: {
    instant: 'Instant',
    less_than: 'Less than',
    minutes: 'minutes',
    minute: 'minute',
    hours: 'hours',
    hour: 'hour',
    business_days: 'business days',
    business_day: 'business day',
  },
  service_disruption_modal: {
    title: 'Buying and selling is disrupted',
    description: 'It does not work in your region at the moment. Your money is safe. Please try again later.',
  },
  unsupported_region_modal: {
    title: 'Not available in your region',
    description: 'Buying and selling for money is not offered where you live yet. You can still receive crypto.',
    got_it: 'Got it',
  },
  region: {
    no_region_results: 'Nothing found for "{{searchString}}"',
    search_by_country: 'Search countries',
    search_by_state: 'Search states',
    select_region: 'Where do you live?',
  },
  webview_received_error: 'The page of the provider could not be loaded (error {{code}}).',
} as const;
