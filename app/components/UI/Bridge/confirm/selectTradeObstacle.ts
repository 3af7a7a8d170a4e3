import { isSolanaChainId } from '@nembra/bridge-controller';
import { strings } from '~/locales/i18n';
import { selectDestToken, selectSourceAmount, selectSourceToken, selectSourceWalletAddress } from '~/selectors/bridge';
import { selectIsOffline } from '~/selectors/connectivityController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import type { RootState } from '~/store/types';
import { isHardwareAccount } from '~/util/address';
import { findNativeSourceToken, isSameBridgeToken } from '~/util/swaps';
import { selectDestWalletAddress } from '../quote/tradeRequest';
import type { BridgeQuoteData } from '../quote/useBridgeQuoteData';

/** Why the trade cannot be sent, as a label for the button; undefined if it can. */
export function selectTradeObstacle(state: RootState, data: BridgeQuoteData): string | undefined {
  const [sourceToken, destToken] = [selectSourceToken(state), selectDestToken(state)];
  const address = selectSourceWalletAddress(state);
  if (!sourceToken || !destToken) return strings('bridge.obstacle.no_token');
  if (isSameBridgeToken(sourceToken, destToken)) return strings('bridge.obstacle.same_token');
  if (!address || !selectDestWalletAddress(state)) return strings('bridge.obstacle.no_account');
  if (selectIsOffline(state)) return strings('bridge.obstacle.offline');
  if (!selectBasicFunctionalityEnabled(state)) return strings('bridge.obstacle.basic_functionality');
  if (!(Number(selectSourceAmount(state)) > 0)) return strings('bridge.obstacle.no_amount');
  if (isSolanaChainId(sourceToken.chainId) && isHardwareAccount(address)) return strings('bridge.obstacle.hardware');
  if (data.hasInsufficientBalance) return strings('bridge.obstacle.no_funds', { symbol: sourceToken.symbol });
  if (data.hasNoQuotes) return strings('bridge.obstacle.no_quotes');
  if (data.coinShortage) {
    const symbol = findNativeSourceToken(sourceToken.chainId)?.symbol ?? '';
    return strings(data.coinShortage === 'fee' ? 'bridge.obstacle.no_gas' : 'bridge.obstacle.no_rest', { symbol });
  }
  // The balance has not been loaded yet.
  if (data.activeQuote && data.hasInsufficientBalance === undefined) return strings('bridge.obstacle.no_balance');
  return undefined;
}
