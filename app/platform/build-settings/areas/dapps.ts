import { type AreaSettings, world } from '../environment';

export const dappsSettings = {
  /** Knows sites, addresses and tokens that are traps. */
  phishingUrl: [process.env.EXPO_PUBLIC_PHISHING_URL, `${world}/phishing`],
  /** Carries the messages between the wallet and the dapps that connect by WalletConnect. */
  walletConnectRelayUrl: [
    process.env.EXPO_PUBLIC_WALLET_CONNECT_RELAY_URL,
    `${world.replace(/^http/, 'ws')}/walletconnect`,
  ],
  walletConnectProjectId: [process.env.EXPO_PUBLIC_WALLET_CONNECT_PROJECT_ID, 'local'],
  /** What dapps are shown of the wallet: its site, with an icon at /icon.png. */
  walletWebsiteUrl: [process.env.EXPO_PUBLIC_WALLET_WEBSITE_URL, 'https://vornel.example'],
} satisfies AreaSettings;

/** The web apps, by origin, that may use the accounts that Moxels keep without further ado. None unless the build names them. */
export const trustedMoxelDapps: readonly string[] = (process.env.EXPO_PUBLIC_TRUSTED_MOXEL_DAPPS || '')
  .split(',')
  .filter(Boolean);
