/*
 * Pairs the build variable of each aggregator URL with an address under `world`, the same for
 * both.
 */
import { type AreaSettings, world } from '../environment';

export const aggregatorSettings = {
  aggregatorOrdersUrl: [process.env.EXPO_PUBLIC_AGGREGATOR_ORDERS_URL, `${world}/aggregator`],
  aggregatorRegionsUrl: [process.env.EXPO_PUBLIC_AGGREGATOR_REGIONS_URL, `${world}/aggregator`],
} satisfies AreaSettings;
