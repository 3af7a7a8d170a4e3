export const bannerTexts = {
  dismiss: 'Send {{title}} away',
  all_done: 'That was all for now',
  fund: { title: 'Add funds', subtitle: 'Buy crypto by card or bank transfer.' },
} as const;
