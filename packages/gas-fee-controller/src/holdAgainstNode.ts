import { GasEstimateType, type GasFeeData } from './types';

/** The service sees the waiting transactions and the node only the blocks, so some distance is in order. */
const HIGHEST_MULTIPLE = 5;

/**
 * Gives the service's estimates unless they lie far above all that the node says, or the node says nothing. They decide
 * what one press pays, under the word "Normal".
 */
export async function holdAgainstNode(
  fromService: Promise<GasFeeData>,
  nodeAnswers: Promise<GasFeeData>[],
): Promise<GasFeeData> {
  const data = await fromService;
  // One answer is enough, and a payment must not wait for another that never comes.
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
