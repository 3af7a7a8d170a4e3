import { type AreaSettings, world } from '../environment';
import { mainChainIds } from '../localChains';

export const relaySettings = {
  /** A URL template: {0} is the network, {1} the domain of the environment. */
  vigiloUrlForm: [process.env.EXPO_PUBLIC_VIGILO_URL_FORM, `${world}/vigilo/{0}/{1}/`],
  smartTransactionsUrl: [process.env.EXPO_PUBLIC_SMART_TRANSACTIONS_URL, `${world}/smart-transactions`],
  corvelUrl: [process.env.EXPO_PUBLIC_CORVEL_URL, `${world}/corvel`],
  claimsUrl: [process.env.EXPO_PUBLIC_CLAIMS_URL, `${world}/corvel/claims-api`],
  corvelWebsiteUrl: [process.env.EXPO_PUBLIC_CORVEL_WEBSITE_URL, 'https://protection.vornel.example'],
  configRegistryUrl: [process.env.EXPO_PUBLIC_CONFIG_REGISTRY_URL, `${world}/config-registry`],
  /** Host name endings, separated by commas, of the nodes that work with the relay. */
  smartTransactionsRpcHosts: [process.env.EXPO_PUBLIC_SMART_TRANSACTIONS_RPC_HOSTS, 'localhost,127.0.0.1'],
  /**
   * The delegation framework's contracts, as a JSON list of deployments with their chain ids. Other chains have no
   * delegation.
   */
  delegationDeployments: [
    process.env.EXPO_PUBLIC_DELEGATION_DEPLOYMENTS,
    `[{"chainIds":[${mainChainIds},10143,11155111],"DelegationManager":"0x7710771077107710771077107710771077107710","caveatEnforcers":{"ExactExecutionEnforcer":"0x55398e5302200F9dD4393D1025E53861672fEc44","ExactExecutionBatchEnforcer":"0x79a42c19328Bc31171Cb06141718eBd3E2f5aE68","SpecificActionERC20TransferBatchEnforcer":"0xfF67A8Eeb4cff9B97fd17E390a4cdFa0656b59eE","LimitedCallsEnforcer":"0x716B94b88138038F1c388f747E796c0fafd40542","TimestampEnforcer":"0xa4db87B41d8E5724923D8FD05C9469869a12F7d5","RedeemerEnforcer":"0x6c8e0F5e06865Bb7c126100a231a24F7d62f7F63","AllowedTargetsEnforcer":"0xcC6207a63583A06FE52700dfa3b5C6529909F3DC","AllowedCalldataEnforcer":"0xCd669782F52b0B82ee82B5FfaEcA828f7e54c5CC","ValueLteEnforcer":"0xF99Fa79e2819DAa5997C268946570B7Fd4361d42"}}]`,
  ],
} satisfies AreaSettings;
