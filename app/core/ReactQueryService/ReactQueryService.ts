import { EngineHolder } from '~/core/Engine/holder';
import { type ActionCaller, createUIQueryClient } from './createUIQueryClient';

/** One entry for each service of the Engine that screens may query by a query key alone. */
export const DATA_SERVICES: readonly string[] = [
  'AuthenticatedUserStorageService',
  'MoneyAccountApiDataService',
  'MoneyAccountBalanceService',
  'PredictMarketDataService',
  'SocialService',
];

/** Holds the cache of server data that all screens share. It is kept in memory only. */
export class ReactQueryService {
  // The Engine is looked up at each call: it starts after the screens, and a restored wallet has a new one.
  readonly queryClient = createUIQueryClient(DATA_SERVICES, {
    call: (action, ...args) => (EngineHolder.controllerMessenger as unknown as ActionCaller).call(action, ...args),
  });
}

export const reactQueryService = new ReactQueryService();
