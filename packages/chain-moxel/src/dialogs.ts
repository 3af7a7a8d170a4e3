import {
  Address,
  Banner,
  Box,
  Copyable,
  Heading,
  type MoxelElement,
  type MoxelNode,
  Row,
  Section,
  Text,
  Value,
} from '@nembra/moxel-sdk';
import { ask, getServices } from './ask';
import { describe, fetchPrices, toText } from './assets';
import { say } from './texts';
import { type Asset, type Chain, type ChainAccount, type Movement, type Plan, Refusal } from './types';

/** Who asks, when it is not the wallet itself. */
type Asker = { origin?: string };

/** Shows what the very bytes would do. True when the user agrees. */
export async function confirmPlan(
  chain: Chain,
  { account, plan, title, origin }: { account: ChainAccount; plan: Plan; title: string } & Asker,
): Promise<boolean> {
  const { sends, receives = [], fee, costs = [], details = [], memo, unread = [] } = plan;
  const worthOf = await findWorth([...sends, ...receives].map(({ asset }) => asset).concat(chain.coin));
  const worth = (asset: Asset, amount: bigint) =>
    Value({ value: describe(asset, amount), extra: worthOf(asset, amount) });
  const isPayment = !origin && sends.length === 1 && receives.length === 0;
  const moving = (label: string) => (movement: Movement) => [
    movement.address ? address(chain, say('to'), movement.address) : null,
    Row({ label, children: worth(movement.asset, movement.amount) }),
  ];
  return askUser(
    Box({
      children: [
        ...header(title, origin),
        Section({
          children: [
            address(chain, say('from'), account.address, true),
            ...sends.flatMap(moving(say(isPayment ? 'amount' : 'youSend'))),
            ...receives.map(({ asset, amount }) => Row({ label: say('youReceive'), children: worth(asset, amount) })),
            // What is done without moving anything is named by the title, unless a stranger wrote it.
            sends.length + receives.length === 0 && !plan.type
              ? Text({ children: say('noChange'), color: 'alternative' })
              : null,
            memo ? Row({ label: say('memo'), children: Text({ children: memo, alignment: 'end' }) }) : null,
            ...details.map(({ label, value }) => Row({ label, children: Text({ children: value, alignment: 'end' }) })),
          ],
        }),
        Section({
          children: [
            Row({ label: say('network'), children: Text({ children: chain.name }) }),
            Row({ label: say('networkFee'), children: worth(chain.coin, fee) }),
            ...costs.map(({ label, amount }) => Row({ label, children: worth(chain.coin, amount) })),
          ],
        }),
        unread.length > 0
          ? Banner({
              title: say('notRead'),
              severity: 'warning',
              children: Text({ children: [...unread, say('trustSite')].join(' ') }),
            })
          : null,
      ],
    }),
  );
}

export function confirmMessage(
  chain: Chain,
  { account, text, origin }: { account: ChainAccount; text: string } & Asker,
): Promise<boolean> {
  return askUser(
    Box({
      children: [
        ...header(say('signMessage'), origin),
        Section({
          children: [
            address(chain, say('from'), account.address, true),
            Row({ label: say('network'), children: Text({ children: chain.name }) }),
          ],
        }),
        Section({ children: [Text({ children: say('message'), color: 'alternative' }), Copyable({ value: text })] }),
      ],
    }),
  );
}

/** A question that was taken away has no answer: the wallet was locked over it. */
async function askUser(content: MoxelElement): Promise<boolean> {
  try {
    return await ask<boolean>('moxel_dialog', { type: 'confirmation', content });
  } catch {
    throw new Refusal('unavailable', say('locked'));
  }
}

function header(title: string, origin: string | undefined): MoxelNode[] {
  return [
    Heading({ size: 'md', children: title }),
    origin ? Section({ children: Row({ label: say('requestedBy'), children: Text({ children: origin }) }) }) : null,
  ];
}

/** The user's own account bears its name; of a recipient every character counts. */
function address(chain: Chain, label: string, text: string, isOwn = false): MoxelElement {
  return isOwn
    ? Row({ label, children: Address({ address: `${chain.scope}:${text}`, displayName: true, avatar: true }) })
    : Row({ label, children: Text({ children: text, alignment: 'end' }) });
}

const LEAST_SHOWN = 0.01;

/** In the user's currency. A price that is missing keeps nobody from paying. */
async function findWorth(assets: Asset[]): Promise<(asset: Asset, amount: bigint) => string> {
  try {
    const { currency } = await getServices();
    const prices = await fetchPrices([...new Set(assets.map(({ id }) => id))], currency);
    const format = new Intl.NumberFormat('en', { style: 'currency', currency });
    return (asset, amount) => {
      const price = prices[asset.id]?.price;
      if (price === undefined) return '';
      const value = Number(toText(asset, amount)) * price;
      return value > 0 && value < LEAST_SHOWN ? `< ${format.format(LEAST_SHOWN)}` : format.format(value);
    };
  } catch {
    return () => '';
  }
}
