import type { Engine } from '../Engine';
import { applyBalancePushes } from './applyBalancePushes';
import { backUpVault } from './backUpVault';
import { endRemovedVornSessions } from './endRemovedVornSessions';
import { followAppState } from './followAppState';
import { followEarnings } from './followEarnings';
import { followGateway } from './followGateway';
import { followMoxels } from './followMoxels';
import { followNotifications } from './followNotifications';
import { followPermissions } from './followPermissions';
import { followPredictions } from './followPredictions';
import { followPurchases } from './followPurchases';
import { followSwaps } from './followSwaps';
import { followWithdrawals } from './followWithdrawals';
import { forgetUnfinishedLogin } from './forgetUnfinishedLogin';
import { learnRightTime } from './learnRightTime';
import { restQueries } from './restQueries';
import { reviseFailures } from './reviseFailures';
import { startTransactions } from './startTransactions';

/** Handlers for events that no single client owns: one table entry for each. All of them end with the Engine. */
export const ENGINE_HOOKS: ((engine: Engine) => void)[] = [
  learnRightTime,
  followAppState,
  backUpVault,
  forgetUnfinishedLogin,
  applyBalancePushes,
  followGateway,
  followPermissions,
  followMoxels,
  followNotifications,
  startTransactions,
  followSwaps,
  followWithdrawals,
  reviseFailures,
  followPredictions,
  followPurchases,
  followEarnings,
  endRemovedVornSessions,
  restQueries,
];
