export const fiatOnRampAggregatorTexts = {
  checkout: {
    failed: 'The provider cannot be reached. Check your connection and try again.',
    open_app: 'Open another app?',
    open_app_description: 'The provider wants to go on in another app on this phone.',
    open: 'Open',
    stay: 'Stay here',
    try_again: 'Try again',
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
  webview_received_error: 'The page of the provider could not be loaded (error {{code}}).',
} as const;
