/*
 * Combines this build's settings with fixed fallback values into the perps client configuration.
 * The API addresses are copied at creation, while the deposit bridges stay JSON text until read.
 * Each read of them parses and validates that text again, so malformed text throws at the read,
 * not when the configuration is created.
 */
import { type PerpsClientConfig, type PerpsDepositBridge, parseCommaSeparatedString } from '@nembra/perps-controller';
import { AddressSchema, ChainNumberSchema, toEvmCaipChainId, toHex } from '@nembra/primitives';
import * as v from 'valibot';
import { buildSettings } from '~/platform/build-settings';

/** This build's settings for perps, used where the remote flags contain none. */
export function createMobileClientConfig(): PerpsClientConfig {
  return {
    hyperliquid: {
      apiUrls: { mainnet: buildSettings.perpsApiUrl, testnet: buildSettings.perpsTestnetApiUrl },
      get bridges() {
        return readBridges(buildSettings.perpsBridges);
      },
    },
    dataLakeUrl: buildSettings.perpsDataLakeUrl,
    fallbackBlockedRegions: parseCommaSeparatedString('US,CA-ON,GB,BE'),
    fallbackHip3Enabled: true,
    fallbackHip3AllowlistMarkets: [],
    fallbackHip3BlocklistMarkets: [],
    providerCredentials: {
      hyperliquid: { builderAddressTestnet: '', builderAddressMainnet: '' },
      myx: {
        enabled: false,
        appIdTestnet: '',
        apiSecretTestnet: '',
        brokerAddressTestnet: '',
        appIdMainnet: '',
        apiSecretMainnet: '',
        brokerAddressMainnet: '',
      },
    },
  };
}

function readBridges(text: string): PerpsClientConfig['hyperliquid']['bridges'] {
  const BridgeSchema = v.object({ chainId: ChainNumberSchema, bridge: AddressSchema, token: AddressSchema });
  // Turns the numeric chain id into its CAIP form by way of hex: 42161 becomes 0xa4b1, then
  // eip155:42161.
  const toBridge = ({ chainId, bridge, token }: v.InferOutput<typeof BridgeSchema>): PerpsDepositBridge => ({
    chainId: toEvmCaipChainId(toHex(chainId)),
    contractAddress: bridge,
    tokenAddress: token,
  });
  // Both networks must be present and valid, since one bad entry throws and neither bridge is
  // returned.
  const { mainnet, testnet } = v.parse(v.object({ mainnet: BridgeSchema, testnet: BridgeSchema }), JSON.parse(text));
  return { mainnet: toBridge(mainnet), testnet: toBridge(testnet) };
}
