import { withTimeLimit } from '@nembra/controller-host';
import { getHexEvmChainId } from '@nembra/primitives';
import { RegionNotServedError } from '@nembra/ramps-controller';
import { MINUTE, SECOND } from '~/constants/time';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { type NestedTarget, type RouteName, RouteNames } from '~/navigation/routes';
import { RampType } from '~/reducers/fiatOrders';
import { selectRampsServiceDisruptionRegions } from '~/selectors/featureFlagController/rampsServiceDisruption';
import { selectGeolocationLocation } from '~/selectors/geolocationController';
import { selectEvmNetworkConfigurationsByChainId } from '~/selectors/networkController';
import { selectBasicFunctionalityEnabled } from '~/selectors/settings';
import { openInMain } from '~/util/navigation/openInMain';
import {
  isRampsServiceDisruptionActive,
  type RampIntent,
  type RampsBuySurface,
  resolveRampControllerAssetId,
  startRampsBuyCufTrace,
} from '~/util/ramps';
import { createRampNavigationDetails } from './navigation';

const { MODAL, RAMP, SHEET } = RouteNames;

/** The longest wait before the purchase opens. After a longer one, users would press again. */
const PATIENCE_MS = 2 * SECOND;

/** The screen to which a user returns to choose another token. */
const ORIGINS: { [Surface in RampsBuySurface]?: string } = { token_buy: 'tokenInfo', home_token_list: 'homeTokenList' };

/**
 * The check of what is available may take long. `mayStillOpen` prevents a link from then opening over a confirmation.
 */
type Later = { mayStillOpen?: () => boolean };

let isOpening = false;

/**
 * Opens the purchase of crypto from any screen. If the given asset is available, the token selection is skipped. If
 * nothing can be bought, a notice opens instead.
 */
export async function goToBuy(
  intent?: RampIntent,
  { surface, mayStillOpen }: { surface?: RampsBuySurface } & Later = {},
): Promise<void> {
  if (!(await isOffered('buy', mayStillOpen, intent?.assetId ? waitForTokens : undefined))) return;
  startRampsBuyCufTrace(surface);
  const { RampsController } = EngineHolder.context;
  const listed = RampsController.state.tokens.data?.allTokens ?? [];
  const assetId = intent?.assetId && resolveRampControllerAssetId(intent.assetId, listed);
  const isListed = listed.some((token) => token.assetId === assetId && token.tokenSupported !== false);
  if (assetId && isListed) RampsController.setSelectedToken(assetId);
  // The amount is only used if it is in the region's currency.
  const isOwnCurrency = !intent?.currency || intent.currency.toLowerCase() === findCurrency();
  const amount = isOwnCurrency ? intent?.amount : undefined;
  const origin = surface && ORIGINS[surface];
  const hexChainId = getHexEvmChainId(assetId?.split('/')[0] ?? '');
  const isShown = !hexChainId || selectEvmNetworkConfigurationsByChainId(ReduxService.store.getState())[hexChainId];
  const target = !isListed
    ? { screen: RAMP.TOKEN_LIST }
    : // If the wallet does not have the token's network, the token list offers to add it first.
      { screen: isShown ? RAMP.AMOUNT_INPUT : RAMP.TOKEN_LIST, params: { assetId, amount, origin } };
  openFlow(RAMP.TOKEN_SELECTION, { screen: RAMP.TOKEN_SELECTION_ROOT, params: target });
}

const findCurrency = () => EngineHolder.context.RampsController.state.userRegion?.country.currency?.toLowerCase();

/** Opens the sale of crypto, in the same way as `goToBuy`. */
export async function goToSell(intent?: RampIntent, { mayStillOpen }: Later = {}): Promise<void> {
  if (!(await isOffered('sell', mayStillOpen))) return;
  const [route, params] = createRampNavigationDetails(RampType.SELL, intent);
  openFlow(route, params);
}

function openFlow(screen: RouteName, params?: object): void {
  const { navigation } = NavigationHolder;
  if (navigation) openInMain(navigation, { screen, params });
}

/** A link that has started the app names its token before the tokens are loaded. */
async function waitForTokens(): Promise<void> {
  const { RampsController } = EngineHolder.context;
  if (RampsController.state.tokens.data) return;
  const loading = RampsController.getTokens().catch(() => undefined);
  await withTimeLimit(loading, PATIENCE_MS, () => undefined);
}

async function isOffered(
  action: 'buy' | 'sell',
  mayStillOpen = () => true,
  prepare = async () => {},
): Promise<boolean> {
  if (isOpening) return false;
  isOpening = true;
  try {
    const notice = await findNotice(action);
    if (!notice) await prepare();
    if (!mayStillOpen()) return false;
    if (notice) NavigationHolder.navigation?.navigate(MODAL.ROOT_MODAL_FLOW, { screen: notice } as NestedTarget);
    return !notice;
  } finally {
    isOpening = false;
  }
}

async function findNotice(action: 'buy' | 'sell'): Promise<RouteName | undefined> {
  const state = ReduxService.store.getState();
  if (!selectBasicFunctionalityEnabled(state)) return SHEET.BASIC_FUNCTIONALITY;
  const { RampsController } = EngineHolder.context;
  let failure: unknown;
  if (!RampsController.state.userRegion) {
    const init = RampsController.init({ ttl: MINUTE }).catch((error) => {
      failure = error;
    });
    await withTimeLimit(init, PATIENCE_MS, () => undefined);
  }
  const { userRegion } = RampsController.state;
  const regions = selectRampsServiceDisruptionRegions(state);
  if (isRampsServiceDisruptionActive(regions, userRegion, selectGeolocationLocation(state))) {
    return SHEET.RAMPS_SERVICE_DISRUPTION_MODAL;
  }
  if (failure instanceof RegionNotServedError) return SHEET.UNSUPPORTED_REGION_MODAL;
  // On a slow network, the purchase screen itself waits for the offers.
  if (!userRegion) return failure ? SHEET.ELIGIBILITY_FAILED_MODAL : undefined;
  const supported = userRegion.state?.supported ?? userRegion.country.supported;
  return supported?.[action] === false ? SHEET.UNSUPPORTED_REGION_MODAL : undefined;
}
