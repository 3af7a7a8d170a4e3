import { expect, it, vi } from 'vitest';
import { EngineHolder } from '~/core/Engine/holder';
import { ReduxService } from '~/core/redux/ReduxService';
import { NavigationHolder } from '~/navigation/NavigationHolder';
import { getRampCallbackBaseUrl } from '~/util/ramps';
import { checkOut, control } from './testCheckout';

const leadTo = (url: string) => `setTimeout(() => { location.href = '${url}'; }, 300);`;

it('an order that was paid on the page of a provider is handed over once', async () => {
  const { heard, orderId } = await checkOut({
    script: (id) => `${leadTo(`${getRampCallbackBaseUrl()}?orderId=${id}`)}${leadTo(`${getRampCallbackBaseUrl()}?b`)}`,
  });
  await vi.waitFor(() => expect(heard).toEqual([orderId, 'completed']), 30_000);
  expect(EngineHolder.context.RampsController.state.orders).toMatchObject([{ providerOrderId: orderId }]);
});

it('an order that was paid is found though the service is away when the provider leads back', async () => {
  const { heard, orderId } = await checkOut({
    script: (id) => leadTo(`${getRampCallbackBaseUrl()}?orderId=${id}`).replace('300', '1500'),
  });
  await control.setScenario('on-ramp', 'down');
  await new Promise((resolve) => setTimeout(resolve, 8000));
  expect(heard).toEqual([]);
  await control.setScenario('on-ramp', 'normal');
  await vi.waitFor(() => expect(heard).toEqual([orderId, 'completed']), 30_000);
}, 60_000);

it('whom the provider lets go without an order has given up', async () => {
  const { heard } = await checkOut({ script: () => leadTo(getRampCallbackBaseUrl()) });
  await vi.waitFor(() => expect(heard).toEqual(['user_dismissed']), 30_000);
  expect(EngineHolder.context.RampsController.state.orders).toMatchObject([{ status: 'PRECREATED' }]);
});

it('a page that cannot be shown ends the purchase with its reason', async () => {
  const { heard } = await checkOut({ status: 502 });
  await vi.waitFor(() => expect(heard).toEqual([expect.stringContaining('(error 502)')]), 30_000);
});

it('who has paid and then goes back is told so', async () => {
  const { orderId } = await checkOut({ isForFeature: false });
  await control.run('on-ramp', 'pay', { code: orderId });
  NavigationHolder.navigation?.goBack();
  await vi.waitFor(() => {
    const { notifications } = ReduxService.store.getState().notification;
    expect(notifications).toMatchObject([{ id: `order-${orderId}`, status: 'pending' }]);
  }, 30_000);
});
