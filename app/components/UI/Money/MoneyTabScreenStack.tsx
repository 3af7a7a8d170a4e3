import { RouteNames } from '~/navigation/routes';
import { createStack, type Stack } from '~/util/navigation/createStack';
import { MoneyActivityView } from './activity/MoneyActivityView';
import { MoneyHomeView } from './home/MoneyHomeView';
import { MoneyHowItWorksView } from './home/MoneyHowItWorksView';
import { useUpgradeMoneyAccountOnFocus } from './home/useUpgradeMoneyAccountOnFocus';

const { MONEY } = RouteNames;

const Screens = createStack({
  [MONEY.HOME]: { getComponent: () => MoneyHomeView },
  [MONEY.ACTIVITY]: { getComponent: () => MoneyActivityView },
  [MONEY.HOW_IT_WORKS]: { getComponent: () => MoneyHowItWorksView },
});

/** The screens of the money tab. */
export const MoneyTabScreenStack: Stack = Object.assign(
  function MoneyTabScreenStack() {
    useUpgradeMoneyAccountOnFocus();
    return <Screens />;
  },
  { screens: Screens.screens },
);
