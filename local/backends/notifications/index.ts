import { createHash } from 'node:crypto';
import {
  createMockApiNotifications,
  createMockPlatformNotification,
  type RawPlatformNotification,
  type RawWalletActivityNotification,
} from '@nembra/notification-services-controller';
import * as v from 'valibot';
import type { Address } from 'viem';
import { readChainIndex } from '../../chain/ChainIndex';
import { createAuthenticatedUserStorage } from '../authenticated-user-storage';
import { requireProfile } from '../authentication';
import { type Backend, type BackendRequest, command, type Surroundings } from '../backend';
import { createPrices } from '../prices';
import { createPush } from '../push';
import { readInput } from '../readInput';
import { endpoints } from '../route';
import { describeActivity, listActivities } from './activity';
import { oddRecords } from './oddRecords';

type RawRecord = RawWalletActivityNotification | RawPlatformNotification;
const MOST_RECORDS = 100;

/** For each type of product message, its section in the user's preferences. */
const SECTIONS: Record<string, string> = {
  perps: 'perps',
  price_alert: 'priceAlerts',
  social_ai: 'socialAI',
  agentic_cli: 'agenticCli',
  marketing: 'marketing',
};

/** Notifies users of transfers, read from the blocks of all local chains, and of messages by the product. */
export function createNotifications(world: Surroundings) {
  const storage = world.use(createAuthenticatedUserStorage);
  const push = world.use(createPush);
  const prices = world.use(createPrices);
  /** The notifications of each profile, the newest first. */
  const records = new Map<string, RawRecord[]>();
  const orders: unknown[] = [];

  const listOf = (profile: string) => records.get(profile) ?? [];
  function add(profile: string, record: RawRecord): void {
    const others = listOf(profile).filter(({ id }) => id !== record.id);
    records.set(profile, [record, ...others].slice(0, MOST_RECORDS));
  }

  world.followBlocks(async ({ chainId, block }) => {
    if (block.transactions.length === 0) return;
    for (const address of storage.listNotifyingAddresses() as Set<Address>) {
      // Block times are whole seconds. Use the end of the second, so that accounts switched on within it count.
      const minedAt = Number(block.timestamp) * 1000 + 999;
      const followers = storage.listFollowers(address).filter(({ since }) => since <= minedAt);
      if (followers.length === 0) continue;
      const { transactions } = await readChainIndex(world, { chainId, account: address });
      const own = transactions.filter(({ blockNumber }) => blockNumber === Number(block.number));
      for (const activity of listActivities(own, address)) {
        const record = describeActivity({ activity, chainId, address, dollarsOf: prices.dollarsOf });
        for (const { profile } of followers) {
          // Each user gets a copy with its own id, which can be marked as read separately.
          const id = toUuid(`${profile} ${record.id}`);
          add(profile, { ...record, id });
          push.notify({
            profile,
            section: 'walletActivity',
            address,
            title: activity.title,
            message: activity.message,
            data: {
              notification_id: id,
              notification_type: record.notification_type,
              notification_subtype: record.notification_subtype,
              chain_id: String(chainId),
            },
          });
        }
      }
    }
  });

  function tellOf(
    profile: string,
    told: { type: string; subtype: string; template: RawPlatformNotification['template'] },
  ) {
    const createdAt = new Date(world.now()).toISOString();
    const id = toUuid(`${profile} ${told.subtype} ${createdAt} ${listOf(profile).length}`);
    const record = { ...createMockPlatformNotification(), id, created_at: createdAt, template: told.template };
    add(profile, { ...record, notification_type: told.type, notification_subtype: told.subtype });
    const { title, body, cta } = told.template;
    push.notify({
      profile,
      section: SECTIONS[told.type] ?? told.type,
      title,
      message: body,
      data: {
        notification_id: id,
        notification_type: told.type,
        notification_subtype: told.subtype,
        ...(cta && { deeplink: cta.link }),
      },
    });
  }

  const answer = (more: (profile: string) => unknown[] = () => []) =>
    endpoints({
      'GET /api/v1/notifications': async (request: BackendRequest) => {
        const profile = await requireProfile(request);
        return { body: [...listOf(profile), ...more(profile)] };
      },
      'POST /api/v1/notifications/mark-as-read': async (request) => {
        const profile = await requireProfile(request);
        const { ids } = readInput(v.object({ ids: v.array(v.string()) }), request.body);
        const marked = listOf(profile).map((record) =>
          ids.includes(record.id) ? { ...record, unread: false } : record,
        );
        records.set(profile, marked);
        return { status: 204 };
      },
      'POST /api/v1/switches': async (request) => {
        const profile = await requireProfile(request);
        const { addresses } = readInput(v.object({ addresses: v.array(v.string()) }), request.body);
        const isEnabled = (address: string) => storage.listFollowers(address).some((one) => one.profile === profile);
        return { body: addresses.map((address) => ({ address, enabled: isEnabled(address) })) };
      },
      'POST /api/v1/orders': async (request) => {
        await requireProfile(request);
        orders.push(request.body);
        return { status: 204 };
      },
    });

  /** Adds a record of each kind to a user's list. The copies have their own ids, so each user can mark them as read. */
  const addEveryKind = (profile: string) => {
    const samples = createMockApiNotifications().map((record) => ({
      ...record,
      id: toUuid(`${profile} ${record.id}`),
    }));
    const missing = samples.filter(({ id }) => !listOf(profile).some((record) => record.id === id));
    records.set(profile, [...listOf(profile), ...missing] as RawRecord[]);
  };
  const everyKind = answer();

  return {
    scenarios: {
      normal: answer(),
      /** Every user's list also has one record of each kind. */
      'every-kind': async (request) => {
        addEveryKind(await requireProfile(request));
        return everyKind(request);
      },
      /** The list also has records of unknown kinds, incomplete ones and hostile ones. */
      odd: answer(oddRecords),
      empty: endpoints({
        'GET /api/v1/notifications': () => ({ body: [] }),
        'POST /api/v1/switches': () => ({ body: [] }),
      }),
      wrong: () => ({ body: { notifications: 'many' } }),
    },
    /** Sends a message of the product to a user, in the list and as a push. */
    tellOf,
    commands: {
      /** Sends a message of the product to all known users. */
      tellEverybody: command({
        input: v.object({
          type: v.picklist(Object.keys(SECTIONS)),
          title: v.string(),
          body: v.string(),
          link: v.optional(v.string()),
        }),
        run({ type, title, body, link }) {
          const template = { title, body, ...(link && { cta: { content: 'Open', link } }) };
          for (const profile of storage.listProfiles()) tellOf(profile, { type, subtype: 'news', template });
        },
        button: {
          label: 'Notify everybody',
          example: { type: 'perps', title: 'Position liquidated', body: 'Your ETH long was closed.' },
        },
      }),
      readOrders: command({ input: v.object({}), run: () => orders }),
    },
  } satisfies Backend;
}

function toUuid(text: string): string {
  const hex = createHash('sha256').update(text).digest('hex');
  return `${hex.slice(0, 8)}-${hex.slice(8, 12)}-4${hex.slice(13, 16)}-a${hex.slice(17, 20)}-${hex.slice(20, 32)}`;
}
