import { useSelector } from 'react-redux';
import { RouteNames } from '~/navigation/routes';
import { selectRewardsSubscriptionId } from '~/selectors/rewards';
import { createStack } from '~/util/navigation/createStack';
import { UnmountOnTabBlur } from '~/util/navigation/UnmountOnTabBlur';
import { RewardsHome } from './RewardsHome';

const HomeStack = createStack({ [RouteNames.REWARDS_HOME]: { getComponent: () => RewardsHome } });

/** The rewards tab. Its stack is replaced when the user becomes a member or stops being one. */
export const RewardsTab = Object.assign(
  function RewardsTab() {
    const isMember = useSelector(selectRewardsSubscriptionId) !== null;
    return isMember ? (
      <HomeStack key="member" />
    ) : (
      // The input for joining is dropped when the user switches tabs.
      <UnmountOnTabBlur key="guest">
        <HomeStack />
      </UnmountOnTabBlur>
    );
  },
  { screens: HomeStack.screens },
);
