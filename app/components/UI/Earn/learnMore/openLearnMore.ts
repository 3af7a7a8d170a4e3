/*
 * Picks a modal by the token's kind of earning and navigates to it through a shared holder, so
 * callers need no navigation hook.
 */
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { EARN_EXPERIENCES, type EarnToken } from '../earnTokens/types';

const { LEARN_MORE, LENDING_LEARN_MORE, TRX_LEARN_MORE } = RouteNames.STAKING.MODALS;

/**
 * An experience type without an entry here would navigate with an undefined screen.
 */
const SHEETS = {
  [EARN_EXPERIENCES.POOLED_STAKING]: LEARN_MORE,
  [EARN_EXPERIENCES.STABLECOIN_LENDING]: LENDING_LEARN_MORE,
  [EARN_EXPERIENCES.TRX_STAKING]: TRX_LEARN_MORE,
} as const;

/** Opens the sheet that explains how a token earns, with its past rates. */
export function openLearnMore({ address, chainId, symbol, experience }: EarnToken): void {
  const params = { chainId, token: { address, chainId, symbol } };
  // Does nothing while the holder has no navigation.
  NavigationHolder.navigation?.navigate('StakeModals', {
    screen: SHEETS[experience.type],
    params,
  });
}
