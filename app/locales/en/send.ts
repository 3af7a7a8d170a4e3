export default {
  /** The network's name follows. */
  warn_network_change: 'Network changed to ',
} as const;
