export const transactionDetailsTexts = {
  steps: 'Step by step',
  approval: 'Permission to spend {{token}}',
  the_token: 'the token',
  payment: 'Payment on {{network}}',
  arrival: 'Arrival on {{network}}',
  paid_with: 'Paid with',
  paid_out_in: 'Paid out in',
  order_id: 'Order ID',
  copy_order_id: 'Copy order ID',
  label: { perps_account: 'Perps', predictions_account: 'Predictions' },
} as const;
