/*
 * Picks one of two list rows, or none, from flags in the store. VIP status is tested first, so a
 * VIP who was also referred gets the VIP row alone. Each row leads to its own page.
 */
import { AvatarIcon, ListItem } from '@nembra/design-system';
import { useNavigation } from '@react-navigation/native';
import { useSelector } from 'react-redux';
import { RewardsVipBadge, selectIsVip } from '~/components/UI/RewardsBadge';
import { strings } from '~/locales/i18n';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { selectVipProgramEnabled } from '~/selectors/featureFlagController/rewards';
import type { RootState } from '~/store/types';
import { useVipDashboard } from '../vip/useVipDashboard';

/** Opens the pages for VIPs, and for members whom a VIP has referred. */
export function VipRow() {
  const { navigate } = useNavigation<NavigationReference>();
  const isVip = useSelector(selectIsVip);
  const isOffered = useSelector(selectVipProgramEnabled);
  const isReferee = useSelector(({ rewards }: RootState) => rewards.isVipReferee);
  // Called above the returns because React needs the same hooks in the same order on each render.
  // The condition is passed in as isWanted instead of being put around the call.
  useVipDashboard({ isWanted: isVip });
  if (isVip) {
    return (
      <ListItem
        avatar={<AvatarIcon iconName="Star" />}
        title={strings('rewards.vip.title')}
        description={strings('rewards.vip.row')}
        endAccessory={<RewardsVipBadge />}
        onPress={() => navigate(RouteNames.REWARDS_VIP_VIEW)}
        testID="rewards-vip-row"
      />
    );
  }
  // A referee needs both flags: with the programme switched off, the row disappears even though
  // isVipReferee is still set.
  return isOffered && isReferee ? (
    <ListItem
      avatar={<AvatarIcon iconName="Star" />}
      title={strings('rewards.vip.referee_title')}
      description={strings('rewards.vip.referee_row')}
      onPress={() => navigate(RouteNames.REWARDS_VIP_REFEREE_VIEW)}
      testID="rewards-vip-referee-row"
    />
  ) : null;
}
