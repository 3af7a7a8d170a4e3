export const smartTransactionsTexts = {
  close: 'Close',
  progress: 'Time that sending usually takes',
  pending: {
    title: 'Sending your payment',
    description: '{{site}} asked for it. You can close this; the payment goes on.',
  },
  late: {
    title: 'This takes longer than usual',
    description: "The payment may still arrive, so don't send it again. You find it in your activity.",
  },
  sent: { title: 'Payment complete', description: '{{site}} has its payment.' },
  failed: {
    title: "This payment wasn't made",
    description: "It didn't reach {{site}}. Your money is still in your account.",
  },
} as const;
