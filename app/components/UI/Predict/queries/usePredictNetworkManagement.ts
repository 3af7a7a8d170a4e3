import { PREDICT_BALANCE_CHAIN_ID } from '@nembra/predict-controller';
import { addNetworkIfMissing } from '~/components/UI/Networks';
import { EngineHolder } from '~/core/Engine/holder';

const WAYS = {
  /** Adds Polygon, where the venue's money is, if the wallet does not have it. Resolves to whether it was added. */
  async ensurePolygonNetworkExists(): Promise<boolean> {
    const { NetworkController } = EngineHolder.context;
    const isMissing = !NetworkController.getNetworkConfigurationByChainId(PREDICT_BALANCE_CHAIN_ID);
    if (isMissing) await addNetworkIfMissing(PREDICT_BALANCE_CHAIN_ID);
    return isMissing;
  },
};

export const usePredictNetworkManagement = () => WAYS;
