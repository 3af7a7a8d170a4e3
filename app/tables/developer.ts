import { CardDeveloperOptionsSection } from '~/components/UI/Card/developer';
import { PerpsDeveloperControls, PerpsWithdraw } from '~/components/UI/Perps/developer';
import { SocialLeaderboardDeveloperOptionsSection } from '~/components/UI/SocialTrading/developer';
import { QxPayDebugToggle } from '~/components/UI/TransactionPay/developer';
import { type Hubs, OWN } from '~/util/tables';

// A production build uses `developer.production.ts` instead of this file.

export const DEVELOPER_TABLES: Hubs['developer'] = {
  options: {
    predictConfirmations: OWN,
    perpsWithdraw: () => PerpsWithdraw,
    payDebug: () => QxPayDebugToggle,
    moneyConfirmations: OWN,
    traders: () => SocialLeaderboardDeveloperOptionsSection,
    perps: () => PerpsDeveloperControls,
    card: () => CardDeveloperOptionsSection,
  },
};
