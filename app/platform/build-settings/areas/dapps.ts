import { type AreaSettings, world } from '../environment';

export const dappsSettings = {
  /** The service that detects malicious sites, addresses and tokens. */
  phishingUrl: [process.env.EXPO_PUBLIC_PHISHING_URL, `${world}/phishing`],
  /** The relay for messages between the wallet and dapps that use WalletConnect. */
  walletConnectRelayUrl: [
    process.env.EXPO_PUBLIC_WALLET_CONNECT_RELAY_URL,
    `${world.replace(/^http/, 'ws')}/walletconnect`,
  ],
  walletConnectProjectId: [process.env.EXPO_PUBLIC_WALLET_CONNECT_PROJECT_ID, 'local'],
  /** The wallet's website, which dapps show. Its icon is at /icon.png. */
  walletWebsiteUrl: [process.env.EXPO_PUBLIC_WALLET_WEBSITE_URL, 'https://vornel.example'],
} satisfies AreaSettings;

/**
 * Origins of web apps that may read the accounts of Moxels and submit requests for them. Empty unless the build sets
 * them.
 */
export const trustedMoxelDapps: readonly string[] = (process.env.EXPO_PUBLIC_TRUSTED_MOXEL_DAPPS || '')
  .split(',')
  .filter(Boolean);
