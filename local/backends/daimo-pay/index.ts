/*
 * Sells card orders for a fixed price in dollars on Base. Opening the page registers a payment
 * under its `payId`, and the page then polls until that payment is marked as paid. The marking
 * happens in the block follower, which looks for token transfers to the receivers of open payments
 * and settles the matching order. The pay command takes the same path by minting tokens to the
 * receivers.
 */
import * as v from 'valibot';
import { type Address, encodeEventTopics, erc20Abi, pad, parseUnits } from 'viem';
import { baseDollar } from '../../chain/cardPlaces';
import { localAddress } from '../../chain/keys';
import { html, page } from '../../html';
import { createBaanx } from '../baanx';
import { type Backend, command, notFound, type Surroundings } from '../backend';
import { endpoints } from '../route';

const CHAIN_ID = 8453;
const PRICE = '199';

/**
 * The page on which a card order is paid. Each payment has its own address, and is settled when money arrives there.
 */
export function createDaimoPay(world: Surroundings) {
  const open = new Map<string, { receiver: Address; isPaid: boolean }>();
  // In the token's smallest unit: with six decimals, 199 becomes 199000000.
  const price = parseUnits(PRICE, baseDollar.decimals);
  // Encoded without arguments, this gives just the event's signature hash, which is the first
  // topic of each Transfer log.
  const [transfer] = encodeEventTopics({ abi: erc20Abi, eventName: 'Transfer' });

  world.followBlocks(({ chainId, receipts }) => {
    if (chainId !== CHAIN_ID) return;
    for (const { address, topics, data } of receipts.flatMap(({ logs }) => logs)) {
      const isDollars = address.toLowerCase() === baseDollar.address.toLowerCase() && topics[0] === transfer;
      // The token check comes first because `BigInt` throws on data such as a bare `0x`. One
      // transfer has to cover the price; smaller ones are not added up.
      if (!isDollars || BigInt(data) < price) continue;
      for (const [id, payment] of open) {
        // An indexed address fills 32 bytes in a topic, so the receiver is padded on the left, in
        // lower case, before the texts are compared.
        if (payment.isPaid || topics[2] !== pad(payment.receiver.toLowerCase() as Address)) continue;
        // Set before settling, so a later transfer to the same receiver is skipped.
        payment.isPaid = true;
        world.use(createBaanx).settleOrder(id);
      }
    }
  });

  const pages = endpoints({
    'GET /': ({ query: { payId = '', environment = 'production' } }) => {
      const receiver = localAddress(`payment ${payId}`);
      // Reloading the page keeps the existing record, and with it `isPaid`.
      if (!open.has(payId)) open.set(payId, { receiver, isPaid: false });
      const link = `ethereum:${baseDollar.address}@${CHAIN_ID}/transfer?address=${receiver}&uint256=${price}`;
      return page({
        title: `Pay ${PRICE} USDC`,
        content: html`<p>Send it on Base to</p><p><code>${receiver}</code></p>
<p><a href="${link}">Pay with this wallet</a></p><p id="state">${environment === 'demo' ? 'A demonstration. ' : ''}Waiting for your payment</p>
<script type="module">
  const look = async () => {
    const { isPaid } = await (await fetch('/payment' + location.search)).json();
    if (!isPaid) return setTimeout(look, 500);
    document.getElementById('state').textContent = 'Paid';
    window.ReactNativeWebView.postMessage(JSON.stringify({ type: 'payment_completed' }));
  };
  look();
</script>`,
      });
    },
    'GET /payment': ({ query: { payId = '' } }) => {
      const payment = open.get(payId);
      return payment ? { body: { isPaid: payment.isPaid } } : notFound;
    },
  });
  return {
    scenarios: { normal: () => notFound },
    pages,
    commands: {
      /** Pays all unpaid orders whose page has been opened, and returns their number. */
      pay: command({
        input: v.object({}),
        async run() {
          // The list is fixed before the first await, so orders opened during the minting wait for
          // the next run. With none due, a block is still mined and 0 returned.
          const due = [...open.values()].filter(({ isPaid }) => !isPaid);
          for (const { receiver } of due) {
            await world.chain(CHAIN_ID).mint({ token: baseDollar.address, to: receiver, amount: price });
          }
          await world.chain(CHAIN_ID).mine({ blocks: 1 });
          return due.length;
        },
        button: { label: 'Pay for the orders of cards', example: {} },
      }),
    },
  } satisfies Backend;
}
