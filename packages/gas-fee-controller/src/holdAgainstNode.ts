import { GasEstimateType, type GasFeeData } from './types';

/** Some difference is normal: the service sees pending transactions, the node only blocks. */
const HIGHEST_MULTIPLE = 5;

/**
 * Returns the service's estimates. Throws when they are far above all of the node's prices, or when the node does not
 * answer. The check matters because the user pays the "Normal" fee with one press.
 */
export async function holdAgainstNode(
  fromService: Promise<GasFeeData>,
  nodeAnswers: Promise<GasFeeData>[],
): Promise<GasFeeData> {
  const data = await fromService;
  // One price is enough, so that a payment does not wait for a request that never ends.
  return Promise.any(
    nodeAnswers.map(async (answer) => {
      if (getHighestGwei(data) <= getHighestGwei(await answer) * HIGHEST_MULTIPLE) return data;
      throw new Error('The node does not bear out the prices of the gas API');
    }),
  );
}

const getHighestGwei = (data: GasFeeData) => Math.max(...listPrices(data).map(Number));

function listPrices({ gasEstimateType, gasFeeEstimates }: GasFeeData): string[] {
  if (gasEstimateType !== GasEstimateType.FeeMarket) return Object.values(gasFeeEstimates);
  const { low, medium, high, estimatedBaseFee } = gasFeeEstimates;
  return [estimatedBaseFee, ...[low, medium, high].map((level) => level.suggestedMaxFeePerGas)];
}
