export default {
  unknown_network: 'Unknown network',
} as const;
