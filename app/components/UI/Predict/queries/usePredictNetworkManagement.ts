import { PREDICT_BALANCE_CHAIN_ID } from '@nembra/predict-controller';
import { addNetworkIfMissing } from '~/components/UI/Networks';
import { EngineHolder } from '~/core/Engine/holder';

const WAYS = {
  /** The venue's money lies on Polygon, which a wallet need not have. Tells whether it had to be added. */
  async ensurePolygonNetworkExists(): Promise<boolean> {
    const { NetworkController } = EngineHolder.context;
    const isMissing = !NetworkController.getNetworkConfigurationByChainId(PREDICT_BALANCE_CHAIN_ID);
    if (isMissing) await addNetworkIfMissing(PREDICT_BALANCE_CHAIN_ID);
    return isMissing;
  },
};

export const usePredictNetworkManagement = () => WAYS;
