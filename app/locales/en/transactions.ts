export default {
  paid_by_nembra: 'Paid by Vornel',
} as const;
