/*
 * Prepares the stored files of a wallet with a chosen number of tokens, and times how news reaches
 * the home. `filesWithTokens` builds a sample state and turns it into files, which can fill a
 * phone in the browser or the file storage of this process. `measureUpdates` does the latter,
 * starts and unlocks the wallet, and then feeds the assets controller with balances, pushes and
 * prices in turn. Each kind of news leaves its values behind for the next.
 */
import '../test/node-setup';
import { getUUIDFromAddressOfNormalAccount } from '@nembra/accounts-controller';
import { buildAssetsBalanceUpdateFromPush, type DataResponse } from '@nembra/assets-controller';
import { getDefaultNetworkControllerState } from '@nembra/network-controller';
import { type Hex, NATIVE_ASSETS, type NetworkConfiguration, toEvmCaipChainId, toHex } from '@nembra/primitives';
import { sampleAccount } from '@nembra/test-kit';
import { mainNetworks } from 'local-world';
import { testWallets } from 'local-world/wallets';
import { selectHomeTokenKeys } from '~/components/UI/Tokens/list/selectHomeTokenKeys';
import { selectTokenRow } from '~/components/UI/Tokens/list/selectTokenRow';
import { Authentication } from '~/core/Authentication';
import { Engine } from '~/core/Engine';
import { EngineService } from '~/core/EngineService';
import { fileStorage } from '~/platform/file-storage';
import {
  selectBalanceBySelectedAccountGroup,
  selectBalanceChangeBySelectedAccountGroup,
} from '~/selectors/assets/balances';
import { selectHoldingsStatus } from '~/selectors/assets/holdingsStatus';
import { ETH, type SampleHolding, sampleToken, stateWithAssets, toAssetsState } from '~/test/assetsState';
import { clearPhone } from '~/test/clearPhone';
import { filesOfWallet } from '~/test/filesOfWallet';
import { startWallet } from '~/test/startWallet';
import { getAssetKeyText } from '~/util/assets';
import { isDeepEqual } from '~/util/isDeepEqual';
import { median } from './measure';

const CHAIN_IDS = mainNetworks.map(({ chainId }) => toHex(chainId));
const ROUNDS = 200;

export const wallet = { ...testWallets.manyAccounts, addresses: testWallets.manyAccounts.addresses.slice(0, 1) };

/** Returns the files of a phone that has stored this many tokens on ten networks. */
export async function filesWithTokens(count: number): Promise<Record<string, string>> {
  const { AssetsController, NetworkController, NetworkEnablementController } =
    stateWithTokens(count).engine.backgroundState;
  // The sample state files its balances under the sample account's own id. Here they move to the
  // id that is derived from the address, and other accounts are left out.
  const accountId = getUUIDFromAddressOfNormalAccount(sampleAccount.address);
  const assets = {
    ...AssetsController,
    assetsBalance: { [accountId]: AssetsController?.assetsBalance[sampleAccount.id] },
  };
  // The empty table is only a default, which the state's own table replaces if it has one.
  const enablement = { nativeAssetIdentifiers: {}, ...NetworkEnablementController };
  const states = Object.entries({
    AssetsController: assets,
    NetworkController,
    NetworkEnablementController: enablement,
  });
  // The states come last, so they win over a file of the same name from the wallet.
  return {
    ...(await filesOfWallet(wallet)),
    ...Object.fromEntries(states.map(([name, state]) => [`persist-${name}`, JSON.stringify(state)])),
  };
}

/**
 * Measures the milliseconds from an update of the controller, through the store, to all selectors that the home
 * reads.
 */
export async function measureUpdates(count: number): Promise<{ balance: number; prices: number; push: number }> {
  // The order matters: old files go first, then the new ones are written, and only then does the
  // wallet start and read them.
  await clearPhone();
  for (const [name, text] of Object.entries(await filesWithTokens(count))) await fileStorage.write(name, text);
  const { store, stop } = await startWallet();
  const { AccountsController, AssetsController, ClientController } = Engine.context;
  // Nothing is polled meanwhile.
  ClientController.setUiOpen(false);
  await Authentication.unlockWallet({ password: wallet.password });
  const { id } = AccountsController.getSelectedAccount();
  // Both selectors are made once and used in all rounds, so whatever they remember stays useful,
  // as in a home that remains open.
  const selectTotal = selectBalanceBySelectedAccountGroup();
  const selectChange = selectBalanceChangeBySelectedAccountGroup('1d');

  // Rows are paired with the text of their key, because a `Map` finds text by value but objects
  // only by identity.
  const readRows = () =>
    selectHomeTokenKeys(store.getState()).map(
      (key) => [getAssetKeyText(key), selectTokenRow(store.getState(), key)] as const,
    );
  // Round 3 pushes a 3 with 17 zeros, which is 0.3 ETH at 18 decimals. If no update can be built,
  // the empty one changes nothing, and the check of the total in `time` fails.
  const toPush = (round: number) =>
    buildAssetsBalanceUpdateFromPush(
      {
        updates: [
          { asset: { type: ETH.id, unit: 'ETH', decimals: 18 }, postBalance: { amount: `${round}${'0'.repeat(17)}` } },
        ],
      },
      id,
    ) ?? {};

  const time = async (toNews: (round: number) => DataResponse) => {
    const times: number[] = [];
    for (let round = 1; round <= ROUNDS; round++) {
      // The news is built and the old values are read before the clock starts. Those reads also
      // bring the selectors up to date, so the timed part pays only for the change.
      const news = toNews(round);
      const before = selectTotal(store.getState());
      const rowsBefore = new Map(readRows());
      const start = performance.now();
      await AssetsController.handleAssetsUpdate(news, 'bench');
      EngineService.flushState();
      const state = store.getState();
      for (const select of [selectTotal, selectChange, selectHoldingsStatus]) select(state);
      for (const key of selectHomeTokenKeys(state)) selectTokenRow(state, key);
      times.push(performance.now() - start);
      // Guards against timing an update that got lost. It needs news that changes the total in
      // every round, which is why amounts and prices follow the round number.
      if (selectTotal(state) === before) throw new Error('The update has not reached the total');
      // Compares contents, so a row that was rebuilt with equal values does not count as redrawn.
      const redrawn = readRows().filter(([key, row]) => !isDeepEqual(row, rowsBefore.get(key)));
      // From the third round on, a balance may change one row at most. New prices are exempt,
      // since they touch many rows.
      if (round > 2 && !news.assetsPrice && redrawn.length > 1)
        throw new Error(`One balance redraws ${redrawn.length} rows`);
    }
    return median(times);
  };
  // Taken from the running controller, so the new prices cover exactly the assets that have a
  // price now.
  const assetIds = Object.keys(AssetsController.state.assetsPrice);
  try {
    return {
      balance: await time((round) => ({ assetsBalance: { [id]: { [ETH.id]: { amount: `${round}` } } } })),
      push: await time(toPush),
      prices: await time((price) => ({
        assetsPrice: Object.fromEntries(assetIds.map((assetId) => [assetId, { price, lastUpdated: Date.now() }])),
      })),
    };
  } finally {
    // Stops the wallet after a failure too, because a later call starts another one in the same
    // process.
    await stop();
  }
}

/**
 * Each network gets its coin in addition to the counted tokens, so a count of 0 still gives a home
 * with coins. Tokens go to the networks in turn: with ten networks, tokens 0 and 10 share the
 * first, and 500 tokens make 50 on each.
 */
function stateWithTokens(count: number) {
  const chains = CHAIN_IDS.map(toEvmCaipChainId);
  const coins = chains.map((chainId): SampleHolding => ({ ...ETH, id: NATIVE_ASSETS[chainId]?.assetId ?? ETH.id }));
  const tokens = Array.from({ length: count }, (_, index) => sampleToken(index, chains[index % chains.length]));
  const NetworkController = getDefaultNetworkControllerState({ nodeUrlForm: 'http://127.0.0.1:1/{network}' });
  // Adds only the networks that the default state lacks, and leaves its own entries as they are.
  for (const chainId of CHAIN_IDS) NetworkController.networkConfigurationsByChainId[chainId] ??= toNetwork(chainId);
  return stateWithAssets(toAssetsState([...coins, ...tokens]), {
    enabled: CHAIN_IDS,
    controllers: { NetworkController },
  });
}

/**
 * The chain id also serves as the name and as the client's id. The symbol is empty if the
 * network's coin is not known.
 */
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
