import {
  BtcScope,
  type CaipChainId,
  EthScope,
  type Hex,
  type InternalAccount,
  SolScope,
  TrxScope,
  toHex,
  XlmScope,
} from '@nembra/primitives';
import type { RootState } from '~/store/types';
import { selectMultichainNetworkControllerState } from './multichainNetworkController';

const NON_EVM_SCOPES: readonly CaipChainId[] = [
  SolScope.Mainnet,
  BtcScope.Mainnet,
  BtcScope.Testnet,
  BtcScope.Testnet4,
  BtcScope.Signet,
  BtcScope.Regtest,
  TrxScope.Mainnet,
  TrxScope.Nile,
  TrxScope.Shasta,
  XlmScope.Pubnet,
];

export function selectAccountActiveChains(
  state: RootState,
  account: Pick<InternalAccount, 'address' | 'scopes'> | undefined,
): { caipChainId: CaipChainId | Hex }[] {
  if (!account?.scopes) return [];
  const { networksWithTransactionActivity } = selectMultichainNetworkControllerState(state);
  const { activeChains } = networksWithTransactionActivity[account.address.toLowerCase()] ?? {};
  if (account.scopes.includes(EthScope.Eoa) && activeChains) {
    // Despite its name, `caipChainId` holds a hex id here. Do not rely on it.
    return activeChains.map((chainId) => ({ caipChainId: toHex(chainId) }));
  }
  const scope = NON_EVM_SCOPES.find((known) => account.scopes.includes(known));
  return scope ? [{ caipChainId: scope }] : [];
}
