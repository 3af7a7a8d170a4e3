import { type AreaSettings, world } from '../environment';

export const transactionsSettings = {
  gasUrl: [process.env.EXPO_PUBLIC_GAS_URL, `${world}/gas`],
  securityAlertsUrl: [process.env.EXPO_PUBLIC_SECURITY_ALERTS_URL, `${world}/security-alerts`],
  signatureDecodingUrl: [process.env.EXPO_PUBLIC_SIGNATURE_DECODING_URL, `${world}/signature-decoding`],
  simulationUrl: [process.env.EXPO_PUBLIC_SIMULATION_URL, `${world}/simulation`],
  /** This app's client id at the gas API. */
  swapsClientId: [process.env.EXPO_PUBLIC_SWAPS_CLIENT_ID, 'local'],
  /**
   * Verifies the signed addresses of contracts that accounts may delegate to. The private key of the local one is
   * public.
   */
  eip7702PublicKey: [
    process.env.EXPO_PUBLIC_EIP7702_PUBLIC_KEY,
    '0x0454f3032a9eccbbdd5e3c6689e9e2f66278c061145f8379fe3d41fb4880329a410eaa96b83524552fa60d6a2502df95b8a2d0c201581bec35d88be158f5992ab8',
  ],
} satisfies AreaSettings;
