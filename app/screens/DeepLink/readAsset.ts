import { withTimeLimit } from '@nembra/controller-host';
import { buildEvmCaip19AssetId, getNativeTokenAddress, type Hex } from '@nembra/primitives';
import { NATIVE_DECIMALS, TokenStandard } from '~/constants/tokens';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { memoizedGetTokenStandardAndDetails } from '~/screens/Confirmations';
import type { SendAsset } from '~/screens/Send';
import { selectAssetsInfo } from '~/selectors/assets/assetsState';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { tellWhileWaiting } from '~/util/tellWhileWaiting';

const CHAIN_LIMIT_MS = 10_000;

const NO_DETAILS: Awaited<ReturnType<typeof memoizedGetTokenStandardAndDetails>> = {};

export type LinkedAsset = SendAsset & { chainId: Hex; decimals: number };

/**
 * Reads a link's asset (native coin or token) from the wallet and the chain. Nothing is taken from the link: with wrong
 * decimals an amount could be a trillion times too high. Undefined if the chain does not answer.
 */
export async function readAsset({ chainId, token }: { chainId: Hex; token?: Hex }): Promise<LinkedAsset | undefined> {
  const network = selectEvmNetworkConfigurationsByChainId(ReduxService.store.getState())[chainId];
  if (!network) return undefined;
  if (!token) {
    const { nativeCurrency: symbol } = network;
    return {
      address: getNativeTokenAddress(chainId),
      chainId,
      isNative: true,
      decimals: NATIVE_DECIMALS,
      symbol,
      name: symbol,
    };
  }
  const networkClientId = EngineHolder.context.NetworkController.findNetworkClientIdByChainId(chainId);
  const reading = memoizedGetTokenStandardAndDetails({ tokenAddress: token, networkClientId });
  const { standard, decimals, symbol, name } = await tellWhileWaiting(
    withTimeLimit(reading, CHAIN_LIMIT_MS, () => NO_DETAILS),
    strings('deeplink.waiting'),
  );
  if (standard !== TokenStandard.ERC20 || decimals === undefined) return undefined;
  const known = selectAssetsInfo(ReduxService.store.getState())[buildEvmCaip19AssetId(token, chainId)];
  return {
    address: token,
    chainId,
    standard,
    decimals,
    symbol: known?.symbol ?? symbol,
    name: known?.name ?? name,
    image: known?.image,
  };
}
