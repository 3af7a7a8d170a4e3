/*
 * Draws the kUSD token avatar for a chain, falling back to the default conversion chain and to an
 * empty address where kUSD has none listed.
 */
import type { Hex } from '@nembra/primitives';
import { TokenAvatar, type TokenAvatarProps } from '~/components/UI/Tokens';
import { KUSD_CONVERSION_DEFAULT_CHAIN_ID, KUSD_TOKEN, KUSD_TOKEN_ADDRESS_BY_CHAIN } from '~/constants/kusd';

type Props = Pick<TokenAvatarProps, 'hasBadge' | 'size'> & { chainId?: Hex };

export const KusdAvatar = ({ chainId = KUSD_CONVERSION_DEFAULT_CHAIN_ID, ...props }: Props) => (
  <TokenAvatar
    {...props}
    address={KUSD_TOKEN_ADDRESS_BY_CHAIN[chainId] ?? ''}
    chainId={chainId}
    name={KUSD_TOKEN.symbol}
  />
);
