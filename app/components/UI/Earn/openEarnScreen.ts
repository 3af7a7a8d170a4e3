import { isNonEvmChainId } from '@nembra/primitives';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import type { EarnToken } from './earnTokens/types';
import { selectNetworkOf } from './selectNetworkOf';

const { STAKING } = RouteNames;

/** Selects the token's network, to which the transaction is sent, then opens the amount screen. */
export async function openEarnScreen(
  screen: typeof STAKING.STAKE | typeof STAKING.UNSTAKE,
  { address, chainId, symbol, isStaked }: EarnToken,
): Promise<void> {
  if (!isNonEvmChainId(chainId)) await selectNetworkOf(chainId);
  const params = { token: { address, chainId, symbol, isStaked } };
  NavigationHolder.navigation?.navigate('StakeScreens', { screen, params });
}
