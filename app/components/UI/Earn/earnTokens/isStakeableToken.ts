import { CHAIN_IDS } from '@nembra/primitives';
import { selectTrxStakingEnabled } from '~/selectors/featureFlagController/earn';
import type { RootState } from '~/store/types';
import type { TokenI } from '~/util/assets';
import { getDecimalChainId, isMainnetByChainId } from '~/util/networks';

type StakeableToken = Pick<TokenI, 'isETH' | 'isNative' | 'chainId' | 'ticker'>;

/** Whether a token can be staked: ether on a chain with a staking pool, and TRX. */
export function selectIsStakeableToken(state: RootState, token: StakeableToken | undefined): boolean {
  return token !== undefined && isStakeableToken(token, selectTrxStakingEnabled(state));
}

export function isStakeableToken({ isETH, isNative, chainId, ticker }: StakeableToken, canStakeTrx: boolean): boolean {
  if (isETH) return isMainnetByChainId(chainId) || isHoodi(chainId);
  // Anyone can create a token called TRX; only the native coin can be staked.
  return ticker === 'TRX' && isNative !== false && Boolean(chainId?.startsWith('tron:')) && canStakeTrx;
}

const HOODI = getDecimalChainId(CHAIN_IDS.HOODI);

function isHoodi(chainId: string | undefined): boolean {
  return chainId === `eip155:${HOODI}` || getDecimalChainId(chainId?.toLowerCase()) === HOODI;
}
