import { type AreaSettings, world } from '../environment';

export const vornSettings = {
  vornUrl: [process.env.EXPO_PUBLIC_VORN_URL, `${world}/vorn`],
  /** The same back end without what stands in front of it. */
  vornDirectUrl: [process.env.EXPO_PUBLIC_VORN_DIRECT_URL, `${world}/vorn`],
  /** Public nodes of the VORN chains, parted by commas: three for Optimism and two for its test network. */
  optimismNodeUrls: [process.env.EXPO_PUBLIC_OPTIMISM_NODE_URLS, `${world}/chains/10`],
  optimismSepoliaNodeUrls: [process.env.EXPO_PUBLIC_OPTIMISM_SEPOLIA_NODE_URLS, `${world}/chains/11155420`],
  /** Where the app is passed on from, and where the holders of ZELK meet. */
  vornDownloadUrl: [process.env.EXPO_PUBLIC_VORN_DOWNLOAD_URL, 'https://vornel.example/get'],
  zelkCommunityUrl: [process.env.EXPO_PUBLIC_ZELK_COMMUNITY_URL, 'https://zelk.example/community'],
} satisfies AreaSettings;
