import { type AreaSettings, world } from '../environment';

export const vornSettings = {
  vornUrl: [process.env.EXPO_PUBLIC_VORN_URL, `${world}/vorn`],
  /** The same back end, without the proxy in front of it. */
  vornDirectUrl: [process.env.EXPO_PUBLIC_VORN_DIRECT_URL, `${world}/vorn`],
  /** Public nodes of the VORN chains, separated by commas: three for Optimism and two for its test network. */
  optimismNodeUrls: [process.env.EXPO_PUBLIC_OPTIMISM_NODE_URLS, `${world}/chains/10`],
  optimismSepoliaNodeUrls: [process.env.EXPO_PUBLIC_OPTIMISM_SEPOLIA_NODE_URLS, `${world}/chains/11155420`],
  /** The download page that users share, and the community page for holders of ZELK. */
  vornDownloadUrl: [process.env.EXPO_PUBLIC_VORN_DOWNLOAD_URL, 'https://vornel.example/get'],
  zelkCommunityUrl: [process.env.EXPO_PUBLIC_ZELK_COMMUNITY_URL, 'https://zelk.example/community'],
} satisfies AreaSettings;
