import { expect, it } from 'vitest';
import { page } from 'vitest/browser';
import { setOrdersNetworkFilter } from '~/actions/bridge';
import { renderFeature } from '~/test/renderFeature';
import { getNativeSourceToken } from '~/util/swaps';
import { OpenOrderRow } from './OpenOrderRow';
import { OrdersTabs } from './OrdersTabs';
import { OrdersTabsSelectorsIDs as IDs, OpenOrderRowSelectorsIDs as Row } from './testIds';

type Order = { id: string; chainId?: string };

const ORDERS: Order[] = [
  { id: 'on Ethereum', chainId: '0x1' },
  { id: 'on Base', chainId: 'eip155:8453' },
  { id: 'lost' },
];

function Orders() {
  const panel = {
    items: ORDERS,
    getItemChainId: ({ chainId }: Order) => chainId,
    renderItem: ({ id }: Order) => (
      <OpenOrderRow token={getNativeSourceToken('0x1')} title={id} subtitle="ETH to USDC" primaryValue="1 ETH" />
    ),
    emptyDescription: 'No such orders',
  };
  return <OrdersTabs panels={{ openOrders: panel, history: { items: [], emptyDescription: 'None has ended' } }} />;
}

it('shows the orders of the selected network, whatever format its id has', async () => {
  const { store } = await renderFeature({ home: Orders });
  await expect.poll(() => page.getByTestId(Row.CONTAINER).all().length).toBe(3);
  store.dispatch(setOrdersNetworkFilter('eip155:1'));
  await expect
    .poll(() =>
      page
        .getByTestId(Row.TITLE)
        .all()
        .map((row) => row.element().textContent),
    )
    .toEqual(['on Ethereum']);
  store.dispatch(setOrdersNetworkFilter('eip155:10'));
  await expect.element(page.getByTestId(IDs.EMPTY_STATE)).toHaveTextContent('No such orders');
  await page.getByTestId(IDs.HISTORY_TAB).click();
  await expect.element(page.getByTestId(IDs.EMPTY_STATE)).toHaveTextContent('None has ended');
});
