import { RouteNames } from '~/navigation/routes';
import { createStack } from '~/util/navigation/createStack';
import { MoneyActivityView } from './activity/MoneyActivityView';
import { MoneyHomeView } from './home/MoneyHomeView';
import { MoneyHowItWorksView } from './home/MoneyHowItWorksView';

const { MONEY } = RouteNames;

/** The money tab. */
export const MoneyTabScreenStack = createStack({
  [MONEY.HOME]: { getComponent: () => MoneyHomeView },
  [MONEY.ACTIVITY]: { getComponent: () => MoneyActivityView },
  [MONEY.HOW_IT_WORKS]: { getComponent: () => MoneyHowItWorksView },
});
