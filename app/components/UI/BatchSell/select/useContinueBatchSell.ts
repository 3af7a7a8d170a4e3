import type { BridgeToken } from '@nembra/bridge-controller';
import { useNavigation } from '@react-navigation/native';
import { useDispatch } from 'react-redux';
import {
  setBatchSellDestToken,
  setBatchSellSourceTokenAmounts,
  setBatchSellSourceTokens,
  setBatchSellTokenSlippages,
} from '~/actions/bridge';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { getAssetIdOfBridgeToken } from '~/util/swaps';
import { trackBatchSellTokenPageContinueClicked } from '../analytics';
import { DEFAULT_BATCH_SELL_SLIPPAGE } from '../slippage';
import { BATCH_SELL_DESTINATION_TOKENS, getBatchSellDestinationToken, MAX_BATCH_SELL_SOURCE_TOKENS } from './tokens';

const { BRIDGE } = RouteNames;

/** Opens the review with the selected tokens in their order. */
export function useContinueBatchSell(): (tokens: BridgeToken[]) => void {
  const { navigate } = useNavigation<NavigationReference>();
  const dispatch = useDispatch();
  return (tokens) => {
    const [first] = tokens;
    if (!first || tokens.length > MAX_BATCH_SELL_SOURCE_TOKENS) return;
    trackBatchSellTokenPageContinueClicked(tokens);
    const destToken = getBatchSellDestinationToken(first.chainId, BATCH_SELL_DESTINATION_TOKENS);
    if (tokens.length === 1) {
      const params = { sourceToken: first, destToken };
      navigate(BRIDGE.MODALS.ROOT, { screen: BRIDGE.MODALS.HIGH_RATE_ALERT_MODAL, params });
      return;
    }
    const assetIds = tokens.flatMap((token) => getAssetIdOfBridgeToken(token) ?? []);
    dispatch(setBatchSellSourceTokens(tokens));
    dispatch(setBatchSellSourceTokenAmounts({}));
    dispatch(setBatchSellDestToken(destToken));
    dispatch(
      setBatchSellTokenSlippages(Object.fromEntries(assetIds.map((assetId) => [assetId, DEFAULT_BATCH_SELL_SLIPPAGE]))),
    );
    navigate(BRIDGE.BATCH_SELL_REVIEW);
  };
}
