import { useNavigation } from '@react-navigation/native';
import { useDispatch } from 'react-redux';
import { setKusdConversionEducationSeen } from '~/actions/user';
import { goToBuy } from '~/components/UI/Ramp';
import { KUSD_CONVERSION_DEFAULT_CHAIN_ID, KUSD_TOKEN_ASSET_ID_BY_CHAIN } from '~/constants/kusd';
import type { NavigationReference } from '~/navigation/NavigationHolder';
import { RouteNames, type RouteParams } from '~/navigation/routes';
import { AppLogger } from '~/util/logger';
import { useParams } from '~/util/navigation/navUtils';
import { RAMPS_BUY_CUF_SURFACE } from '~/util/ramps';
import { startKusdConversion } from '../conversion/initiateConversion';

const { HOME_TABS, WALLET, WALLET_VIEW } = RouteNames;

type Params = RouteParams[typeof RouteNames.EARN.KUSD_CONVERSION_EDUCATION];

/** Marks the explanation as seen, and continues with what the user wanted. */
export function usePrimaryPress(report: () => void): () => Promise<void> {
  const { canGoBack, goBack, navigate } = useNavigation<NavigationReference>();
  const dispatch = useDispatch();
  const { deeplinkAction, isDeeplink, preferredPaymentToken, returnRoute } = useParams<Params>();

  async function follow(): Promise<void> {
    if (returnRoute) {
      if (canGoBack()) goBack();
      navigate(returnRoute.screen as never, returnRoute.params as never);
      return;
    }
    switch (deeplinkAction?.action) {
      case 'navigate_home': {
        const params = { screen: WALLET.HOME, params: { screen: WALLET_VIEW } };
        navigate(HOME_TABS, params, { pop: true });
        return;
      }
      case 'buy': {
        const { chainId = '' } = deeplinkAction;
        // The chain id may come from a link, so it can be any text.
        const known = Object.hasOwn(KUSD_TOKEN_ASSET_ID_BY_CHAIN, chainId) ? chainId : KUSD_CONVERSION_DEFAULT_CHAIN_ID;
        const assetId = KUSD_TOKEN_ASSET_ID_BY_CHAIN[known as keyof typeof KUSD_TOKEN_ASSET_ID_BY_CHAIN];
        await goToBuy({ assetId }, { surface: RAMPS_BUY_CUF_SURFACE.DEEP_LINK });
        return;
      }
      case 'navigate_money_hub':
        navigate(WALLET.CASH_TOKENS_FULL_VIEW);
        return;
      case 'convert':
        if (!deeplinkAction.paymentToken) break;
        await startKusdConversion({ preferredPaymentToken: deeplinkAction.paymentToken, skipEducationCheck: true });
        return;
    }
    if (isDeeplink || !preferredPaymentToken) {
      const error = new Error('Missing required parameters');
      AppLogger.error(error, '[kUSD Conversion Education] Cannot proceed without preferredPaymentToken');
      return;
    }
    await startKusdConversion({ preferredPaymentToken, skipEducationCheck: true });
  }

  return async () => {
    try {
      report();
      dispatch(setKusdConversionEducationSeen(true));
      await follow();
    } catch (error) {
      AppLogger.error(error, '[kUSD Conversion Education] Failed to initiate conversion');
    }
  };
}
