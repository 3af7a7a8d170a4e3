export default {
  network: 'Network',
} as const;
