export const networkConnectionBannerTexts = {
  check_network_connectivity: 'Your money is safe. Check your connection.',
  check_network_connectivity_or: 'Your money is safe. Check your connection or',
  still_connecting_network: 'Still connecting to {{networkName}}',
  switch_to_nembra_default_rpc: "Switch to Vornel's default RPC address",
  unable_to_connect_network: "{{networkName}} isn't answering",
  update_rpc: 'Change the RPC address',
} as const;
