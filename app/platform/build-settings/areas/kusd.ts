import type { AreaSettings } from '../environment';

export const kusdSettings = {
  /** The address of kUSD on each chain, as JSON by hex chain id. */
  kusdTokenAddresses: [
    process.env.EXPO_PUBLIC_KUSD_TOKEN_ADDRESSES,
    '{"0x1":"0xacA92E438df0B2401fF60dA7E4337B687a2435DA","0xe708":"0xacA92E438df0B2401fF60dA7E4337B687a2435DA","0x8f":"0xacA92E438df0B2401fF60dA7E4337B687a2435DA"}',
  ],
} satisfies AreaSettings;
