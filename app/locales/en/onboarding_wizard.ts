export default {
  step2: { title: 'Your accounts' },
} as const;
