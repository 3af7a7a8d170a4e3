export default {
  network_added: 'was added',
  network_removed: 'was removed',
} as const;
