import { useSelector } from 'react-redux';
import { RouteNames } from '~/navigation/routes';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import { createStack } from '~/util/navigation/createStack';
import { UnmountOnTabBlur } from '~/util/navigation/UnmountOnTabBlur';
import { RewardsHome } from './RewardsHome';

const HomeStack = createStack({ [RouteNames.REWARDS_HOME]: { getComponent: () => RewardsHome } });

/** The tab. Whoever becomes a member, or ceases to be one, gets a stack of their own. */
export const RewardsTab = Object.assign(
  function RewardsTab() {
    const isMember = useSelector(selectRewardsSubscriptionId) !== null;
    return isMember ? (
      <HomeStack key="member" />
    ) : (
      // What was typed to join does not wait behind other tabs.
      <UnmountOnTabBlur key="guest">
        <HomeStack />
      </UnmountOnTabBlur>
    );
  },
  { screens: HomeStack.screens },
);
