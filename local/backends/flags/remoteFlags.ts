import { delegationContracts } from './delegationContracts';

/** The flags of a local run, by key. An area whose feature hangs on a flag switches it on here. */
export const remoteFlags = {
  assetsUnifyState: { enabled: true, featureVersion: '1', tracesEnabled: false, deprecatedControllers: [] },
  eip7702: { contracts: delegationContracts },
  tmcuActivityRedesignEnabled: true,
  tmcuTransactionsRedesignEnabled: true,
  walletFrameworkRpcFailoverEnabled: true,
};
