import { RouteNames } from '~/navigation/routes';
import type { ScreenTable } from '~/util/navigation/createStack';
import { CashTokensFullView } from './cash/CashTokensFullView';
import { KusdConversionEducationView } from './education/KusdConversionEducationView';

export const KUSD_SCREENS: ScreenTable = {
  [RouteNames.WALLET.CASH_TOKENS_FULL_VIEW]: { getComponent: () => CashTokensFullView },
  [RouteNames.EARN.KUSD_CONVERSION_EDUCATION]: { getComponent: () => KusdConversionEducationView },
};
