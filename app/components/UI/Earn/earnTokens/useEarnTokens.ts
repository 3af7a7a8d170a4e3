import { getHexEvmChainId, getNativeTokenAddress, isNativeAddress } from '@nembra/primitives';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import { getAssetKeyText } from '~/util/assets';
import { useTronStakeApy } from '../tron/useTronStakeApy';
import { selectEarnTokens } from './selectEarnTokens';
import { EARN_EXPERIENCES, type EarnToken, type EarnTokenFilter, type EarnTokenKey } from './types';

/** The selected account's tokens that earn or can earn, most valuable first. */
export function useEarnTokens(filter: EarnTokenFilter): EarnToken[] {
  const tokens = useAllEarnTokens();
  const { includeNativeTokens, includeStakingTokens, includeLendingTokens, includeReceiptTokens } = filter;
  return useMemo(
    () =>
      tokens
        .filter(({ experience, isReceipt }) => {
          if (experience.type === EARN_EXPERIENCES.STABLECOIN_LENDING) {
            return isReceipt ? includeReceiptTokens : includeLendingTokens;
          }
          return isReceipt ? includeStakingTokens : includeNativeTokens && !experience.isClosed;
        })
        .sort((one, other) => other.balanceFiatNumber - one.balanceFiatNumber),
    [tokens, includeNativeTokens, includeStakingTokens, includeLendingTokens, includeReceiptTokens],
  );
}

/** The earning data of one token of the selected account. Undefined when it cannot earn and is no receipt. */
export function useEarnToken(key: EarnTokenKey): { earnToken: EarnToken | undefined } {
  const tokens = useAllEarnTokens();
  const text = toKeyText(key);
  return { earnToken: useMemo(() => tokens.find((token) => toKeyText(token) === text), [tokens, text]) };
}

function useAllEarnTokens(): EarnToken[] {
  const tokens = useSelector(selectEarnTokens);
  const hasTrx = tokens.some(
    ({ experience: { type, isClosed } }) => type === EARN_EXPERIENCES.TRX_STAKING && !isClosed,
  );
  const { apr } = useTronStakeApy({ isEnabled: hasTrx });
  return useMemo(
    () =>
      tokens.map((token) =>
        token.experience.type === EARN_EXPERIENCES.TRX_STAKING
          ? { ...token, experience: { ...token.experience, apr } }
          : token,
      ),
    [tokens, apr],
  );
}

function toKeyText({ address, chainId = '', isStaked }: EarnTokenKey): string {
  const hexChainId = getHexEvmChainId(chainId);
  const isCoin = hexChainId && isNativeAddress(address);
  return getAssetKeyText({
    address: isCoin ? getNativeTokenAddress(hexChainId) : address,
    chainId: hexChainId ?? chainId,
    isStaked,
  });
}
