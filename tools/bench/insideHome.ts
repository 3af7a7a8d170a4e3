import '../test/node-setup';
import { getUUIDFromAddressOfNormalAccount } from '@nembra/accounts-controller';
import { getDefaultNetworkControllerState } from '@nembra/network-controller';
import {
  type Hex,
  NATIVE_ASSETS,
  type NetworkConfiguration,
  SPOT_PRICES_SUPPORT_INFO,
  toEvmCaipChainId,
} from '@nembra/primitives';
import { sampleAccount } from '@nembra/test-kit';
import { produce } from 'immer';
import { testWallets } from 'local-world/wallets';
import { selectHomeTokenKeys } from '~/components/UI/Tokens/list/selectHomeTokenKeys';
import { selectTokenRow } from '~/components/UI/Tokens/list/selectTokenRow';
import {
  selectBalanceBySelectedAccountGroup,
  selectBalanceChangeBySelectedAccountGroup,
} from '~/selectors/assets/balances';
import { selectHoldingsStatus } from '~/selectors/assets/holdingsStatus';
import { ETH, type SampleHolding, sampleToken, stateWithAssets, toAssetsState } from '~/test/assetsState';
import { filesOfWallet } from '~/test/filesOfWallet';
import { median } from './measure';

const CHAIN_IDS = Object.keys(SPOT_PRICES_SUPPORT_INFO).slice(0, 10) as Hex[];
const ROUNDS = 200;

export const wallet = { ...testWallets.manyAccounts, addresses: testWallets.manyAccounts.addresses.slice(0, 1) };

/** The disk of a phone that remembers so many tokens on ten networks. */
export async function filesWithTokens(count: number): Promise<Record<string, string>> {
  const { AssetsController, NetworkController, NetworkEnablementController } =
    stateWithTokens(count).engine.backgroundState;
  const accountId = getUUIDFromAddressOfNormalAccount(sampleAccount.address);
  const assets = {
    ...AssetsController,
    assetsBalance: { [accountId]: AssetsController?.assetsBalance[sampleAccount.id] },
  };
  const enablement = { nativeAssetIdentifiers: {}, ...NetworkEnablementController };
  const states = Object.entries({
    AssetsController: assets,
    NetworkController,
    NetworkEnablementController: enablement,
  });
  return {
    ...(await filesOfWallet(wallet)),
    ...Object.fromEntries(states.map(([name, state]) => [`persist-${name}`, JSON.stringify(state)])),
  };
}

/** Milliseconds from one changed balance in the store to all that the home reads. */
export function measureUpdate(count: number): number {
  const selectTotal = selectBalanceBySelectedAccountGroup();
  const selectChange = selectBalanceChangeBySelectedAccountGroup('1d');
  let state = stateWithTokens(count);
  const times = Array.from({ length: ROUNDS }, (_, round) => {
    state = produce(state, ({ engine }) => {
      engine.backgroundState.AssetsController!.assetsBalance[sampleAccount.id]![ETH.id] = { amount: `1.${round}` };
    });
    const start = performance.now();
    for (const select of [selectTotal, selectChange, selectHoldingsStatus]) select(state);
    for (const key of selectHomeTokenKeys(state)) selectTokenRow(state, key);
    return performance.now() - start;
  });
  return median(times);
}

function stateWithTokens(count: number) {
  const chains = CHAIN_IDS.map(toEvmCaipChainId);
  const coins = chains.map((chainId): SampleHolding => ({ ...ETH, id: NATIVE_ASSETS[chainId]?.assetId ?? ETH.id }));
  const tokens = Array.from({ length: count }, (_, index) => sampleToken(index, chains[index % chains.length]));
  const NetworkController = getDefaultNetworkControllerState({ nodeUrlForm: 'http://127.0.0.1:1/{network}' });
  for (const chainId of CHAIN_IDS) NetworkController.networkConfigurationsByChainId[chainId] ??= toNetwork(chainId);
  return stateWithAssets(toAssetsState([...coins, ...tokens]), {
    enabled: CHAIN_IDS,
    controllers: { NetworkController },
  });
}

function toNetwork(chainId: Hex): NetworkConfiguration {
  return {
    chainId,
    name: chainId,
    nativeCurrency: NATIVE_ASSETS[toEvmCaipChainId(chainId)]?.symbol ?? '',
    blockExplorerUrls: [],
    defaultRpcEndpointIndex: 0,
    rpcEndpoints: [{ type: 'custom', networkClientId: chainId, url: `http://127.0.0.1:1/${chainId}` }],
  };
}
