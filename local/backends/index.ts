/** Every stand-in, under the first step of its path. It is loaded with its first request. */
export const backends = {
  // Each entry resolves to a factory function, not to a finished backend: a caller awaits the
  // entry and then calls the result. The `import()` has to stay inside the arrow function, because
  // at the top level it would load the modules together with this one. Modules are cached, so a
  // later call gives the same factory.
  accounts: async () => (await import('./accounts')).createAccounts,
  analytics: async () => (await import('./analytics')).createAnalytics,
  'chain-list': async () => (await import('./chain-list')).createChainList,
  flags: async () => (await import('./flags')).createFlags,
  gas: async () => (await import('./gas')).createGas,
  geolocation: async () => (await import('./geolocation')).createGeolocation,
  icons: async () => (await import('./icons')).createIcons,
  ipfs: async () => (await import('./ipfs')).createIpfs,
  phishing: async () => (await import('./phishing')).createPhishing,
  prices: async () => (await import('./prices')).createPrices,
  'security-alerts': async () => (await import('./security-alerts')).createSecurityAlerts,
  'signature-decoding': async () => (await import('./signature-decoding')).createSignatureDecoding,
  simulation: async () => (await import('./simulation')).createSimulation,
  sites: async () => (await import('./sites')).createSites,
  tokens: async () => (await import('./tokens')).createTokens,
  vorn: async () => (await import('./vorn')).createVorn,
};
