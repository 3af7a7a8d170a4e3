import { Messenger } from '@nembra/controller-host';
import type { GasFeeData } from '@nembra/gas-fee-controller';
import type { NetworkClient } from '@nembra/network-controller';
import type { Hex, Json } from '@nembra/primitives';
import { sampleAccount, TestRootMessenger } from '@nembra/test-kit';
import type { TransactionControllerMessenger } from './messenger';
import { type TransactionMeta, TransactionStatus } from './types';

type MessengerActions =
  TransactionControllerMessenger extends Messenger<string, infer Actions, infer _> ? Actions : never;
type MessengerEvents = TransactionControllerMessenger extends Messenger<string, infer _, infer Events> ? Events : never;

export const SENDER = sampleAccount!.address.toLowerCase() as Hex;
export const RECIPIENT = '0x2222222222222222222222222222222222222222';

const GWEI = 1_000_000_000;
export const toWeiHex = (gwei: number): Hex => `0x${(gwei * GWEI).toString(16)}`;

const level = (gwei: number) => ({
  suggestedMaxFeePerGas: String(gwei),
  suggestedMaxPriorityFeePerGas: String(gwei / 10),
});
export const feeMarketData: GasFeeData = {
  gasEstimateType: 'fee-market',
  gasFeeEstimates: { low: level(20), medium: level(30), high: level(40), estimatedBaseFee: '15' },
};

/** Simulates the controller's neighbours: a node with an answer for each method, and fixed fees. */
export function playNeighbours({
  answers = {},
  flags = {},
  gasFeeData = feeMarketData,
  clientType = 'nodara',
}: {
  answers?: Record<string, unknown>;
  flags?: Record<string, Json>;
  gasFeeData?: GasFeeData | Error;
  clientType?: 'nodara' | 'custom';
} = {}) {
  const root = new TestRootMessenger<MessengerActions, MessengerEvents>();
  const requests: { method: string; params: unknown }[] = [];
  const client = {
    configuration: { chainId: '0x1', type: clientType },
    provider: {
      request: async ({ method, params }: { method: string; params?: unknown }) => {
        requests.push({ method, params });
        const answer = answers[method];
        if (answer instanceof Error) throw answer;
        return typeof answer === 'function' ? answer(params) : (answer ?? null);
      },
    },
    blockTracker: { on: () => {}, removeListener: () => {}, getLatestBlock: async () => '0x1' },
  } as unknown as NetworkClient;
  root.answer({
    'AccountsController:getSelectedAccount': () => sampleAccount!,
    'GasFeeController:fetchGasFeeEstimates': async () => {
      if (gasFeeData instanceof Error) throw gasFeeData;
      return gasFeeData;
    },
    'NetworkController:findNetworkClientIdByChainId': () => 'mainnet',
    'NetworkController:getEIP1559Compatibility': async () => true,
    'NetworkController:getNetworkClientById': () => client,
    'RemoteFeatureFlagController:getState': () => ({ remoteFeatureFlags: flags, cacheTimestamp: 0 }),
  });
  const messenger: TransactionControllerMessenger = new Messenger({ namespace: 'TransactionController', parent: root });
  root.delegate({
    messenger,
    actions: [
      'AccountsController:getSelectedAccount',
      'AccountsController:getState',
      'ApprovalController:addRequest',
      'ApprovalController:rejectRequest',
      'GasFeeController:fetchGasFeeEstimates',
      'KeyringController:getState',
      'KeyringController:signEip7702Authorization',
      'KeyringController:signTransaction',
      'NetworkController:findNetworkClientIdByChainId',
      'NetworkController:getEIP1559Compatibility',
      'NetworkController:getNetworkClientById',
      'NetworkController:getState',
      'RemoteFeatureFlagController:getState',
    ],
    events: ['AccountActivityService:transactionUpdated', 'NetworkController:stateChange'],
  });
  return { root, messenger, requests };
}

export function createRecord({
  txParams,
  ...fields
}: Partial<Omit<TransactionMeta, 'txParams'>> & {
  txParams?: Partial<TransactionMeta['txParams']>;
} = {}): TransactionMeta {
  return {
    id: '1',
    chainId: '0x1',
    networkClientId: 'mainnet',
    status: TransactionStatus.unapproved,
    time: Date.UTC(2025, 5, 10, 12),
    txParams: { from: SENDER, to: RECIPIENT, value: '0x0', ...txParams },
    ...fields,
  };
}
