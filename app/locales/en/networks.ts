export default {
  network_deprecated_title: 'This test network has been shut down.',
  deprecated_goerli: 'The Goerli test networks have been shut down and may not answer. Use Sepolia instead.',
  learn_more: 'Learn more',
} as const;
