export const fiatOnRampAggregatorTexts = {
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
} as const;
