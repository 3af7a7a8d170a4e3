import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { handleHeadlessCheckoutCallback } from '../headless/checkout';
import { getSession } from '../headless/sessions';
import { keepAsking } from './keepAsking';
import type { CheckoutParams } from './types';

/** Finds the order with which a provider has returned the user, for the feature that started the purchase. */
export async function settleHeadlessReturn(
  { headlessSessionId, providerCode, walletAddress, region }: CheckoutParams,
  callbackUrl: string,
  dismissActiveHeadlessFlow: () => void,
): Promise<void> {
  const session = getSession(headlessSessionId);
  if (!headlessSessionId || !session) return;
  const { RampsController } = EngineHolder.context;
  await handleHeadlessCheckoutCallback({
    sessionId: headlessSessionId,
    session,
    providerCode,
    callbackUrl,
    walletAddress,
    headlessRampSurface: session.params.rampSurface,
    regionCode: region,
    getOrderFromCallback: (...given) => keepAsking(() => RampsController.getOrderFromCallback(...given)),
    addOrder: (order) => RampsController.addOrder(order),
    dispatch: (action) => ReduxService.store.dispatch(action),
    dismissActiveHeadlessFlow,
  });
}
