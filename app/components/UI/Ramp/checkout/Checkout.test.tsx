import { controlWorld } from 'local-world/control';
import { testWallets } from 'local-world/wallets';
import { expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { RouteNames } from '~/navigation/routes';
import { renderFeature } from '~/test/renderFeature';
import { worldUrl } from '~/test/worldUrl';
import { getRampCallbackBaseUrl } from '~/util/ramps';
import { openSession } from '../headless/sessions';
import { RAMP_SCREENS } from '../routes';

const control = controlWorld(worldUrl);
const walletAddress = testWallets.new.addresses[0];
const assetId = 'eip155:1/slip44:60';

/** Buys for 100 dollars from a provider whose page runs the script, and records the callbacks of the buying feature. */
async function checkOut({
  script = () => '',
  status,
  isForFeature = true,
}: {
  script?: (orderId: string) => string;
  status?: number;
  isForFeature?: boolean;
}) {
  await renderFeature({ screens: RAMP_SCREENS }, testWallets.new);
  const { RampsController } = EngineHolder.context;
  await RampsController.init();
  const { success } = await RampsController.getQuotes({
    assetId,
    amount: 100,
    walletAddress,
    paymentMethods: ['/payments/debit-credit-card'],
    providers: ['/providers/paylane'],
  });
  const quote = success[0]!;
  const { orderId } = await RampsController.getBuyWidgetUrl(quote.quote.buyURL!);
  const heard: string[] = [];
  const { sessionId } = openSession(
    { quote, assetId, amount: 100, rampSurface: 'money_account' },
    {
      onOrderCreated: (id) => heard.push(id),
      onError: ({ message }) => heard.push(message),
      onClose: ({ reason }) => heard.push(reason),
    },
  );
  const html = `<!doctype html><p>Provider</p><script>${script(orderId!)}</script>`;
  const url = await control.run('sites', 'publish', { site: 'paylane', html, status });
  const checkout = { url, orderId, providerCode: 'paylane', providerName: 'Paylane', walletAddress };
  const params = { ...checkout, ...(isForFeature && { headlessSessionId: sessionId }) };
  const { RAMP } = RouteNames;
  const target = { screen: RAMP.TOKEN_SELECTION_ROOT, params: { screen: RAMP.CHECKOUT, params } };
  NavigationHolder.navigation?.navigate(RAMP.TOKEN_SELECTION, target);
  return { heard, orderId: orderId! };
}

const leadTo = (url: string) => `setTimeout(() => { location.href = '${url}'; }, 300);`;

it("passes on once an order that was paid on a provider's page", async () => {
  const { heard, orderId } = await checkOut({
    script: (id) => `${leadTo(`${getRampCallbackBaseUrl()}?orderId=${id}`)}${leadTo(`${getRampCallbackBaseUrl()}?b`)}`,
  });
  await vi.waitFor(() => expect(heard).toEqual([orderId, 'completed']), 30_000);
  expect(EngineHolder.context.RampsController.state.orders).toMatchObject([{ providerOrderId: orderId }]);
});

it('finds a paid order even if the service is down when the provider returns the user', async () => {
  const { heard, orderId } = await checkOut({
    script: (id) => leadTo(`${getRampCallbackBaseUrl()}?orderId=${id}`).replace('300', '1500'),
  });
  await control.setScenario('on-ramp', 'down');
  await new Promise((resolve) => setTimeout(resolve, 8000));
  expect(heard).toEqual([]);
  await control.setScenario('on-ramp', 'normal');
  await vi.waitFor(() => expect(heard).toEqual([orderId, 'completed']), 30_000);
});

it('treats a return without an order as a cancellation', async () => {
  const { heard } = await checkOut({ script: () => leadTo(getRampCallbackBaseUrl()) });
  await vi.waitFor(() => expect(heard).toEqual(['user_dismissed']), 30_000);
  expect(EngineHolder.context.RampsController.state.orders).toMatchObject([{ status: 'PRECREATED' }]);
});

it('ends the purchase with an error if the page cannot be shown', async () => {
  const { heard } = await checkOut({ status: 502 });
  await vi.waitFor(() => expect(heard).toEqual([expect.stringContaining('(error 502)')]), 30_000);
});

it('reports the payment to a user who has paid and then goes back', async () => {
  const { orderId } = await checkOut({ isForFeature: false });
  await control.run('on-ramp', 'pay', { code: orderId });
  NavigationHolder.navigation?.goBack();
  await vi.waitFor(() => {
    const { notifications } = ReduxService.store.getState().notification;
    expect(notifications).toMatchObject([{ id: `order-${orderId}`, status: 'pending' }]);
  }, 30_000);
});
