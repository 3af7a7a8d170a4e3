import { CardDeveloperOptionsSection } from '~/components/UI/Card';
import { SocialLeaderboardDeveloperOptionsSection } from '~/components/UI/SocialTrading';
import { QxPayDebugToggle } from '~/components/UI/TransactionPay';
import { type Hubs, OWN } from '~/util/tables';

// A production build takes `developer.production.ts` in place of this file.

export const DEVELOPER_TABLES: Hubs['developer'] = {
  options: {
    gallery: OWN,
    flags: OWN,
    payDebug: () => QxPayDebugToggle,
    traders: () => SocialLeaderboardDeveloperOptionsSection,
    card: () => CardDeveloperOptionsSection,
  },
};
