import { parseUnits } from 'viem/utils';
import type { FreshChain } from '../FreshChain';
import { VORN_PRICE_USDT, vornPlaces, vornTokens } from '../vornTokens';

const EXCHANGE_FEE_BPS = 100n;

export async function lay(chain: FreshChain): Promise<void> {
  const { vorn, usdt } = vornTokens;
  const { treasury, exchange } = vornPlaces;
  const price = parseUnits(VORN_PRICE_USDT, usdt.decimals);
  await chain.place({
    contract: 'vorn/VornExchange',
    address: exchange,
    args: [usdt.address, vorn.address, treasury, price, EXCHANGE_FEE_BPS],
  });
  await chain.mint({ token: vorn, to: treasury, amount: '100000000' });
  await chain.mint({ token: vorn, to: exchange, amount: '1000000' });
  await chain.mint({ token: usdt, to: treasury, amount: '50000000' });
}
