/*
 * Fetches gas fee estimates per network, keeps them by chain id and copies those of the selected
 * network to the top level of the state. A call either joins a recent request or starts the gas
 * API and the node together. The API's answer comes first if the node bears it out, then the
 * node's own estimates in order. A network change only copies stored data and fetches nothing.
 */
import { BaseController, createProjectLogger, type FetchFunction, isYoungerThan } from '@nembra/controller-host';
import type { Hex } from '@nembra/primitives';
import { fetchGasPrices, fetchSuggestedGasFees } from './gasApi';
import { holdAgainstNode } from './holdAgainstNode';
import { estimateFromFeeHistory, readGasPrice } from './nodeEstimates';
import { GasEstimateType, type GasFeeControllerMessenger, type GasFeeControllerState, type GasFeeData } from './types';

const log = createProjectLogger('gas-fee-controller');

// Old fees are useless after a restart, so nothing is stored.
const flags = { persist: false, includeInStateLogs: true, includeInDebugSnapshot: true, usedInUi: true };
const metadata = { gasEstimateType: flags, gasFeeEstimates: flags, gasFeeEstimatesByChainId: flags };

/**
 * A function, so that each caller gets new objects and not shared ones.
 */
export const getDefaultGasFeeControllerState = (): GasFeeControllerState => ({
  gasEstimateType: GasEstimateType.None,
  gasFeeEstimates: {},
  gasFeeEstimatesByChainId: {},
});

export type GasFeeControllerOptions = {
  messenger: GasFeeControllerMessenger;
  state?: Partial<GasFeeControllerState>;
  clientId: string;
  /** Both URLs contain "<chain_id>" for the decimal chain id. */
  EIP1559APIEndpoint: string;
  legacyAPIEndpoint: string;
  /** Whether the gas API supports the selected network. */
  getCurrentNetworkLegacyGasAPICompatibility: () => boolean;
  fetchFunction?: FetchFunction;
};

/**
 * Counted from the start of a request, not from its answer.
 */
const FRESH_MS = 4_000;

/** Keeps the current gas prices of each network, from the gas API or else from the network's node. */
export class GasFeeController extends BaseController<
  'GasFeeController',
  GasFeeControllerState,
  GasFeeControllerMessenger
> {
  readonly #options: Omit<GasFeeControllerOptions, 'messenger' | 'state'>;
  /**
   * Keyed by network client id, whereas the state is keyed by chain id. Two clients of one chain
   * therefore fetch separately and write the same entry.
   */
  readonly #requests = new Map<string, { startedAt: number; data: Promise<GasFeeData> }>();

  constructor({ messenger, state, ...options }: GasFeeControllerOptions) {
    super({
      name: 'GasFeeController',
      metadata,
      messenger,
      state: { ...getDefaultGasFeeControllerState(), ...state } as GasFeeControllerState,
    });
    this.#options = options;
    messenger.registerMethodActionHandlers(this, ['fetchGasFeeEstimates']);
    messenger.subscribe('NetworkController:networkDidChange', () => this.#showSelectedNetwork());
  }

  /** The current estimates of a network. Calls within a few seconds share them. */
  fetchGasFeeEstimates({ networkClientId }: { networkClientId: string }): Promise<GasFeeData> {
    const known = this.#requests.get(networkClientId);
    // The promise may still be pending, so simultaneous callers wait for the same answer.
    if (known && isYoungerThan(FRESH_MS, known.startedAt)) return known.data;
    const request = { startedAt: Date.now(), data: this.#fetch(networkClientId) };
    this.#requests.set(networkClientId, request);
    // A failed request is forgotten, so the next call tries again at once. The comparison protects
    // a newer request that has replaced this one in the meantime. Callers still see the failure,
    // since they get the original promise.
    request.data.catch(() => {
      if (this.#requests.get(networkClientId) === request) this.#requests.delete(networkClientId);
    });
    return request.data;
  }

  async #fetch(networkClientId: string): Promise<GasFeeData> {
    const { configuration, provider } = this.messenger.call('NetworkController:getNetworkClientById', networkClientId);
    const { chainId } = configuration;
    const isEIP1559 = await this.messenger.call('NetworkController:getEIP1559Compatibility', networkClientId);
    // Not awaited, so that the node is asked at the same time and no time is lost if the API
    // fails.
    const fromService = isEIP1559
      ? fetchSuggestedGasFees({ ...this.#options, endpoint: this.#options.EIP1559APIEndpoint, chainId })
      : this.#fetchLegacyPrices(chainId);
    // The order is the preference: the fee history gives three levels, the gas price just one
    // number.
    const fromNode = isEIP1559 ? [estimateFromFeeHistory(provider), readGasPrice(provider)] : [readGasPrice(provider)];
    const data = await firstThatAnswers([holdAgainstNode(fromService, fromNode), ...fromNode]);
    this.update((state) => {
      state.gasFeeEstimatesByChainId[chainId] = data;
    });
    // Must follow the update above, because it copies from the stored entry.
    this.#showSelectedNetwork();
    return data;
  }

  /**
   * Being async, it turns the error below into a rejected promise, which lets #fetch go on to the
   * node. A direct throw would end #fetch.
   */
  async #fetchLegacyPrices(chainId: Hex): Promise<GasFeeData> {
    const { getCurrentNetworkLegacyGasAPICompatibility, legacyAPIEndpoint } = this.#options;
    // The compatibility callback speaks for the selected network only, so its answer cannot be
    // used for another chain.
    if (chainId !== this.#getSelectedChainId() || !getCurrentNetworkLegacyGasAPICompatibility()) {
      throw new Error('The gas API does not know the prices of this network');
    }
    return fetchGasPrices({ ...this.#options, endpoint: legacyAPIEndpoint, chainId });
  }

  #showSelectedNetwork(): void {
    const chainId = this.#getSelectedChainId();
    const data = chainId && this.state.gasFeeEstimatesByChainId[chainId];
    // Without stored data the defaults are shown, so the fees of the previously selected network
    // do not remain. Type and estimates come from one object and always match.
    const { gasEstimateType, gasFeeEstimates } = data || getDefaultGasFeeControllerState();
    this.update((state) => {
      Object.assign(state, { gasEstimateType, gasFeeEstimates });
    });
  }

  #getSelectedChainId(): Hex | undefined {
    const { selectedNetworkClientId } = this.messenger.call('NetworkController:getState');
    const configuration = this.messenger.call(
      'NetworkController:getNetworkConfigurationByNetworkClientId',
      selectedNetworkClientId,
    );
    return configuration?.chainId;
  }
}

/** Returns the first result in the order of the list, not in time. If all fail, it throws the last error. */
function firstThatAnswers(answers: Promise<GasFeeData>[]): Promise<GasFeeData> {
  // Handles the rejection of every source, including those that nobody waits for once an earlier
  // one has answered. Without it they would be reported as unhandled.
  for (const answer of answers) answer.catch((error) => log('A source of gas fee estimates failed', error));
  // For sources A, B and C this gives A.catch(() => B).catch(() => C). All are already running; a
  // faster B still waits until A has failed.
  return answers.reduce((earlier, next) => earlier.catch(() => next));
}
