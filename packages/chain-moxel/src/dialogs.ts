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

/** Who asks, when it is not the wallet itself. An app on another device may bear any name. */
export type Asker = { name: string; isRemote: boolean; requestId: string };

/** Shows what the very bytes would do. True when the user agrees. */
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
  // One payment of the user's own is shown as large as the wallet shows its others.
  const [payment] = !asker && sends.length === 1 && receives.length === 0 ? sends : [];
  const given = payment
    ? [payment.address ? recipient(payment.address) : null]
    : sends.flatMap((sent) => [
        Row({ label: say('youSend'), children: worth(sent.asset, sent.amount) }),
        sent.address ? recipient(sent.address) : null,
      ]);
  // What is done without moving anything is named by the title, unless a stranger wrote it. Whoever may take something
  // later, or what could not be read, must not stand below soothing words.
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
            // Above what comes in: a site could send along any number of worthless tokens.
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
        // A stranger's text can be long and empty, and nothing may stand below it that has to be seen.
        asker && memoRow ? Section({ children: [memoRow] }) : null,
      ],
    }),
    asker,
  );
}

/** With the name of whoever asks. A dialog draws no more than 20,000 signs, and no single text of more than 4,000. */
const LONGEST_MESSAGE = 19_000;
const PIECES = /[\s\S]{1,2000}/gu;

/** All of it is shown: what a service takes for an order could stand at the end. */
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

/** A question that was taken away has no answer: the wallet was locked over it, or the site has gone. */
async function askUser(content: MoxelElement, asker: Asker | undefined): Promise<boolean> {
  // By this the wallet closes it when the site no longer waits.
  const context = asker && { context: { requestId: asker.requestId } };
  try {
    return await ask<boolean>('moxel_dialog', { type: 'confirmation', content, ...context });
  } catch {
    throw new Refusal('unavailable', say('locked'));
  }
}

/** Only what goes beyond the amounts above: a person who trusts nobody has to know the worst. */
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

/** Every character counts, so that it gets lines of its own. */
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

/** A site can pay in a token of its own that bears a dollar's name. */
async function findStrange({ coin }: Chain, received: Movement[]): Promise<Set<string>> {
  const ids = received.map(({ asset }) => asset.id).filter((id) => id !== coin.id);
  const nobody = () => new Set<string>();
  const listed = await withTimeLimit(findListed(ids), LONGEST_PRICE_MS, nobody).catch(nobody);
  return new Set(ids.filter((id) => !listed.has(id)));
}

/** In the user's currency. A price that is missing keeps nobody from paying. */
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
