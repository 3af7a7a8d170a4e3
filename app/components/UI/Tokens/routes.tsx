import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { TokensFullView } from './TokensFullView';

export const TOKEN_LIST_SCREENS: ScreenTable = {
  [RouteNames.WALLET.TOKENS_FULL_VIEW]: { getComponent: () => TokensFullView },
};
