import { withTimeLimit } from '@nembra/controller-host';
import {
  Address,
  Banner,
  Box,
  Heading,
  type MoxelElement,
  type MoxelNode,
  Row,
  Section,
  Text,
  Value,
} from '@nembra/moxel-sdk';
import { getFigureLocale } from '@nembra/primitives';
import { ask, getServices } from './ask';
import { describe, fetchPrices, findListed, toText } from './assets';
import { say } from './texts';
import { type Asset, type Chain, type ChainAccount, type Movement, type Plan, Refusal } from './types';

/** The site or app that requests this. The name of an app on another device cannot be verified. */
export type Asker = { name: string; isRemote: boolean; requestId: string };

/** Shows what exactly these bytes would do. True if the user agrees. */
export async function confirmPlan(
  chain: Chain,
  { account, plan, title, asker }: { account: ChainAccount; plan: Plan; title: string; asker?: Asker },
): Promise<boolean> {
  const { sends, receives = [], fee, costs = [], details = [], memo, unread = [] } = plan;
  const [worthOf, strange] = await Promise.all([
    findWorth([...sends, ...receives].map(({ asset }) => asset).concat(chain.coin)),
    findStrange(chain, asker ? receives : []),
  ]);
  const worth = (asset: Asset, amount: bigint) =>
    Value({ value: describe(asset, amount), extra: worthOf(asset, amount) });
  // A single payment by the user is shown as large as other payments in the wallet.
  const [payment] = !asker && sends.length === 1 && receives.length === 0 ? sends : [];
  const given = payment
    ? [payment.address ? recipient(payment.address) : null]
    : sends.flatMap((sent) => [
        Row({ label: say('youSend'), children: worth(sent.asset, sent.amount) }),
        sent.address ? recipient(sent.address) : null,
      ]);
  // If nothing moves, the title alone describes the wallet's own transactions. Allowances, unreadable parts and
  // requests from sites must not look harmless.
  const isHarmless =
    sends.length + receives.length + unread.length === 0 &&
    !plan.type &&
    !plan.lendsSignature &&
    !plan.allows?.some(isSome);
  const memoRow = memo ? Row({ label: say('memo'), children: Text({ children: memo, alignment: 'end' }) }) : null;
  return askUser(
    Box({
      children: [
        payment ? Text({ children: title, color: 'alternative' }) : Heading({ size: 'md', children: title }),
        payment ? Heading({ size: 'lg', children: describe(payment.asset, payment.amount) }) : null,
        payment ? Text({ children: worthOf(payment.asset, payment.amount), color: 'alternative' }) : null,
        nameAsker(asker),
        unread.length > 0
          ? Banner({
              title: say('notRead'),
              severity: 'warning',
              children: Text({ children: [...unread, say('trustSite')].join(' ') }),
            })
          : null,
        Section({
          children: [
            ...given,
            // Show this above the received assets: a site could add any number of worthless tokens.
            listExposed(plan),
            plan.lendsSignature ? Text({ children: say('lendsSignature') }) : null,
            ...receives.map(({ asset, amount }) =>
              Row({
                label: say('youReceive'),
                children: strange.has(asset.id)
                  ? Value({ value: describe(asset, amount), extra: say('unverified') })
                  : worth(asset, amount),
              }),
            ),
            isHarmless ? Text({ children: say('noChange'), color: 'alternative' }) : null,
            asker ? null : memoRow,
            ...details.map(({ label, value }) => Row({ label, children: Text({ children: value, alignment: 'end' }) })),
            Row({ label: say('networkFee'), children: worth(chain.coin, fee) }),
            ...costs.map(({ label, amount }) => Row({ label, children: worth(chain.coin, amount) })),
          ],
        }),
        ownSide(chain, account),
        // A site's memo can be long and empty, so nothing important may stand below it.
        asker && memoRow ? Section({ children: [memoRow] }) : null,
      ],
    }),
    asker,
  );
}

/** The limit includes the requester's name. A dialog draws at most 20,000 characters, and 4,000 in a single text. */
const LONGEST_MESSAGE = 19_000;
const PIECES = /[\s\S]{1,2000}/gu;

/** Shows the whole text, as the important part could be at its end. */
export async function confirmMessage(
  chain: Chain,
  { account, text, asker, warning }: { account: ChainAccount; text: string; asker: Asker; warning?: string },
): Promise<boolean> {
  if (text.length + asker.name.length > LONGEST_MESSAGE) throw new Refusal('invalid', say('messageTooLong'));
  return askUser(
    Box({
      children: [
        Heading({ size: 'md', children: say('signMessage') }),
        nameAsker(asker),
        warning ? Banner({ title: say('notRead'), severity: 'warning', children: Text({ children: warning }) }) : null,
        Section({
          children: [
            Text({ children: say('message'), color: 'alternative' }),
            Text({ children: text.match(PIECES) ?? '' }),
          ],
        }),
        ownSide(chain, account),
      ],
    }),
    asker,
  );
}

/** A dialog that was closed without an answer is an error: the wallet was locked, or the site has gone. */
async function askUser(content: MoxelElement, asker: Asker | undefined): Promise<boolean> {
  // With this id the wallet closes the dialog when the site stops waiting.
  const context = asker && { context: { requestId: asker.requestId } };
  try {
    return await ask<boolean>('moxel_dialog', { type: 'confirmation', content, ...context });
  } catch {
    throw new Refusal('unavailable', say('locked'));
  }
}

/** Lists only what exceeds the amounts above, so that the user knows the worst case. */
function listExposed({ exposes = [], sends }: Plan): MoxelNode {
  const isMore = ({ asset, amount }: Movement) =>
    amount > sends.reduce((sum, sent) => (sent.asset.id === asset.id ? sum + sent.amount : sum), 0n);
  const worst = exposes.filter(isMore).map(({ asset, amount }) => describe(asset, amount));
  if (worst.length === 0) return null;
  return Row({ label: say('couldTake'), children: Text({ children: worst.join(', '), alignment: 'end' }) });
}

const isSome = ({ amount }: Movement) => amount > 0n;

const nameAsker = (asker: Asker | undefined): MoxelNode =>
  asker
    ? Section({
        children: [
          Row({ label: say('requestedBy'), children: Text({ children: asker.name }) }),
          asker.isRemote ? Text({ children: say('remoteApp'), color: 'alternative' }) : null,
        ],
      })
    : null;

/** Every character matters, so the address gets its own lines. */
const recipient = (address: string): MoxelElement =>
  Box({ children: [Text({ children: say('to'), color: 'alternative' }), Text({ children: address })] });

const ownSide = (chain: Chain, { address }: ChainAccount): MoxelElement =>
  Section({
    children: [
      Row({ label: say('network'), children: Text({ children: chain.name }) }),
      Row({
        label: say('from'),
        children: Address({ address: `${chain.scope}:${address}`, displayName: true, avatar: true }),
      }),
    ],
  });

const LEAST_SHOWN = 0.01;
const LONGEST_PRICE_MS = 2_000;

/** Finds unlisted tokens: a site could pay with its own token that has a dollar's name. */
async function findStrange({ coin }: Chain, received: Movement[]): Promise<Set<string>> {
  const ids = received.map(({ asset }) => asset.id).filter((id) => id !== coin.id);
  const nobody = () => new Set<string>();
  const listed = await withTimeLimit(findListed(ids), LONGEST_PRICE_MS, nobody).catch(nobody);
  return new Set(ids.filter((id) => !listed.has(id)));
}

/** Values in the user's currency. A missing price must not block a payment. */
async function findWorth(assets: Asset[]): Promise<(asset: Asset, amount: bigint) => string> {
  try {
    const { currency } = await getServices();
    const asking = fetchPrices([...new Set(assets.map(({ id }) => id))], currency);
    const prices = await withTimeLimit(asking, LONGEST_PRICE_MS, () => ({}) as Awaited<typeof asking>);
    const format = new Intl.NumberFormat(getFigureLocale(), { style: 'currency', currency });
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
