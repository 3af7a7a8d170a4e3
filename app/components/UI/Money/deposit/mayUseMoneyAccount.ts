import { EngineHolder } from '~/core/Engine/holder';
import { EngineService } from '~/core/EngineService';
import { ReduxService } from '~/core/redux/ReduxService';
import { strings } from '~/locales/i18n';
import { RouteNames } from '~/navigation/routes';
import { getDetectedGeolocation } from '~/selectors/geolocationController';
import { selectIsMoneyAccountGeoEligible } from '~/selectors/moneyAccountEligibility';
import { openMoneySheet } from '../navigation';
import { showMoneyToast } from './showMoneyToast';

/**
 * Whether the user's location allows deposits; shows a message when it does not. Withdrawals are always allowed. An
 * unknown location is looked up again, because the phone may have been offline at the start.
 */
export async function mayUseMoneyAccount(): Promise<boolean> {
  const { getState } = ReduxService.store;
  if (selectIsMoneyAccountGeoEligible(getState())) return true;
  if (!getDetectedGeolocation(getState())) {
    try {
      await EngineHolder.context.GeolocationController.getGeolocation();
      EngineService.flushState();
    } catch {
      showMoneyToast('failure', strings('money.place_unknown'), strings('money.place_unknown_text'));
      return false;
    }
    if (selectIsMoneyAccountGeoEligible(getState())) return true;
  }
  openMoneySheet(RouteNames.MONEY.MODALS.GEO_BLOCK_SHEET);
  return false;
}
