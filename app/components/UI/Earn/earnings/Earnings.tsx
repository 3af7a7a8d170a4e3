import { ListItem, maskOf, SensitiveTextLength, TextColor } from '@nembra/design-system';
import { formatChainIdToDec, fromTokenMinimalUnitString } from '@nembra/primitives';
import { BigNumber } from 'bignumber.js';
import { useSelector } from 'react-redux';
import { strings } from '~/locales/i18n';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { pooledStakingSelectors } from '~/selectors/earnController';
import { selectPrivacyMode } from '~/selectors/preferencesController';
import { EARN_EXPERIENCES, type EarnToken } from '../earnTokens/types';
import { fixDisplayAmount } from '../staking/banners';
import { EarnSelectorsIDs } from '../testIds';

const MASK = maskOf(SensitiveTextLength.Short);

/** What a staked or lent token has earned so far, if known, and its estimated yearly earnings. */
export function Earnings({ asset }: { asset: EarnToken }) {
  const isHidden = useSelector(selectPrivacyMode);
  const { address, balanceUnformatted = '0', chainId, experience, symbol } = asset;
  const isPool = experience.type === EARN_EXPERIENCES.POOLED_STAKING;
  const stakes = useSelector(pooledStakingSelectors.selectPoolStakesForChain(formatChainIdToDec(chainId)));
  const earned = isPool ? stakes?.lifetimeRewards : undefined;
  const yearly =
    experience.apr === undefined ? undefined : new BigNumber(balanceUnformatted).times(experience.apr).div(100);
  const write = (amount: string) => (isHidden ? MASK : `${fixDisplayAmount(amount, 5)} ${symbol}`);
  const openHistory = () =>
    NavigationHolder.navigation?.navigate('StakeScreens', {
      screen: RouteNames.STAKING.EARNINGS_HISTORY,
      params: { token: { address, chainId, symbol } },
    });
  return (
    <>
      {earned === undefined ? null : (
        <ListItem
          variant="one-line"
          title={strings('stake.earned_so_far')}
          value={write(fromTokenMinimalUnitString(earned, asset.decimals))}
          valueProps={{ color: TextColor.SuccessDefault }}
          onPress={openHistory}
          testID={EarnSelectorsIDs.EARNINGS}
        />
      )}
      {yearly ? (
        <ListItem variant="one-line" title={strings('stake.earns_yearly')} value={write(yearly.toFixed())} />
      ) : null}
    </>
  );
}
