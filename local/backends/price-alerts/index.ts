/*
 * Keeps users' price alerts in memory, compares them with current prices at a fixed interval, and
 * hands those that fire to the notification service. Requests add, change and remove entries in
 * one list shared by all profiles, and handlers find entries through the caller's profile. An
 * entry pairs the alert that clients see with private state: the price at the last look and the
 * starting point of a percentage. Watchlist entries are ordinary percentage alerts told apart by
 * the prefix of their ID.
 */
import * as v from 'valibot';
import { mainNetworks } from '../../chain/networks';
import { signLink } from '../../links';
import { requireProfile } from '../authentication';
import { type Backend, command, notFound, type Surroundings } from '../backend';
import { createNotifications } from '../notifications';
import { createPrices } from '../prices';
import { dollarRates } from '../prices/markets';
import { readInput } from '../readInput';
import { endpoints } from '../route';

const LOOK_MS = 500;
const PERIODS_MS: Record<string, number> = { '1h': 3_600_000, '24h': 86_400_000 };
const WATCHLIST_PERCENT = 5;

/**
 * Rules out zero, negative and infinite thresholds, so a percentage alert can't fire without any
 * movement.
 */
const PositiveSchema = v.pipe(v.number(), v.finite(), v.gtValue(0));
const TargetSchema = v.strictObject({
  asset: v.string(),
  threshold: PositiveSchema,
  currency: v.picklist(Object.keys(dollarRates)),
  recurring: v.boolean(),
});
const PercentSchema = v.strictObject({
  asset: v.string(),
  threshold: PositiveSchema,
  period: v.picklist(Object.keys(PERIODS_MS)),
  direction: v.picklist(['up', 'down']),
  recurring: v.boolean(),
});
/**
 * The keys are also the alert types accepted in the request path.
 */
const SCHEMAS = { price: TargetSchema, percent: PercentSchema };
/**
 * Takes the fields of both kinds, all optional, plus the active flag. The schema is strict, so a
 * change can't touch the ID or the type.
 */
const PatchSchema = v.partial(
  v.strictObject({ ...TargetSchema.entries, ...PercentSchema.entries, active: v.boolean() }),
);
const AssetsSchema = v.object({ assetIds: v.pipe(v.array(v.string()), v.maxLength(500)) });

type Wish = Partial<v.InferOutput<typeof TargetSchema> & v.InferOutput<typeof PercentSchema>>;
type Alert = Wish & { id: string; type: 'price' | 'percent'; asset: string; threshold: number; active: boolean };
/** An alert with the price at the last check, and the price and time from which its change counts. */
type Watched = { alert: Alert; profile: string; last?: number; from?: { at: number; price: number } };

/** Watches prices for users' alerts, and sends them through the notification service. */
export function createPriceAlerts(world: Surroundings) {
  const prices = world.use(createPrices);
  const notifications = world.use(createNotifications);
  let watched: Watched[] = [];
  let count = 0;

  const listOf = (profile: string) => watched.filter((one) => one.profile === profile);
  // Gives the price in the alert's own currency, or undefined when none is known. Percentage
  // alerts made here have no currency and are measured in dollars.
  const priceOf = ({ asset, currency = 'usd' }: Alert) => {
    const dollars = prices.dollarsOf(asset);
    return dollars === undefined ? undefined : dollars * (dollarRates[currency] ?? 1);
  };

  // Tells whether the alert fires at this price, and also moves its state forward, so it must run
  // once per look. The previous price is taken out before it is overwritten.
  function hasFired(one: Watched, price: number): boolean {
    const { alert, last } = one;
    one.last = price;
    // Fires on reaching the threshold from either side. With a threshold of 100, going from 98 to
    // 100 fires, and so does 103 to 100, but 100 to 103 doesn't, since the price was already
    // there. Without an earlier price nothing fires.
    if (alert.type === 'price') {
      return (
        last !== undefined &&
        last !== price &&
        (last < alert.threshold ? price >= alert.threshold : price <= alert.threshold && last > alert.threshold)
      );
    }
    const now = world.now();
    // The starting point is kept for a whole period and then replaced, so it isn't a sliding
    // window. It begins at the previous look's price, so that the latest step counts too.
    if (!one.from || now - one.from.at > (PERIODS_MS[alert.period ?? ''] ?? 0))
      one.from = { at: now, price: last ?? price };
    // From 200, a price of 210 is +5 and fires an upward alert of 5 percent, while 190 is -5 and
    // fires a downward one.
    const percent = (100 * (price - one.from.price)) / one.from.price;
    return alert.direction === 'up' ? percent >= alert.threshold : percent <= -alert.threshold;
  }

  function look(): void {
    for (const one of watched) {
      const { alert, profile } = one;
      const price = priceOf(alert);
      // The order of the conditions matters: an inactive alert or one without a price is skipped
      // before hasFired can change its state.
      if (!alert.active || price === undefined || !hasFired(one, price)) continue;
      // A recurring percentage alert starts again from the price at which it fired: after firing
      // at 210, it takes 220.5 for another 5 percent.
      one.from = undefined;
      // A one-time alert stays in the list as inactive, so its owner still sees it and can switch
      // it on again.
      if (!alert.recurring) alert.active = false;
      const symbol = prices.symbolOf(alert.asset) ?? 'Your token';
      const isTarget = alert.type === 'price';
      const currency = (alert.currency ?? 'usd').toUpperCase();
      const title = isTarget
        ? `${symbol} reached ${alert.threshold} ${currency}`
        : `${symbol} ${alert.direction === 'up' ? 'rose' : 'fell'} by ${alert.threshold}%`;
      const link = signLink(`https://link.vornel.example/asset?assetId=${encodeURIComponent(alert.asset)}`);
      notifications.tellOf(profile, {
        type: 'price_alert',
        subtype: isTarget ? 'price_target' : 'price_move',
        template: {
          title,
          body: `It costs ${price.toPrecision(6)} ${currency} now.`,
          cta: { content: `Open ${symbol}`, link },
        },
      });
    }
  }
  world.every(LOOK_MS, look);

  // Stores the current price at once, so the first look already has something to compare with. It
  // returns the stored object itself, not a copy, so later changes to it affect the watched alert.
  function add(profile: string, type: Alert['type'], wish: Wish & { asset: string; threshold: number }): Alert {
    count += 1;
    const alert = { id: `alert-${count}`, type, ...wish, active: true };
    watched.push({ alert, profile, last: priceOf(alert) });
    return alert;
  }

  const normal = endpoints({
    'GET /api/v1/supported-chains': async (request) => {
      await requireProfile(request);
      return { body: mainNetworks.map(({ chainId }) => `eip155:${chainId}`) };
    },
    'GET /api/v1/alerts': async (request) => {
      // Hides the alerts that the watchlist created. The answer is then narrowed to one asset, so
      // a request that names none gets an empty list.
      const own = listOf(await requireProfile(request)).filter(({ alert }) => !alert.id.startsWith('watchlist'));
      return { body: own.map(({ alert }) => alert).filter(({ asset }) => asset === request.query.asset) };
    },
    'POST /api/v1/alerts/:type': async (request) => {
      const profile = await requireProfile(request);
      const type = request.values[0] as Alert['type'];
      // Checks own keys, so that inherited names such as 'constructor' don't pass as a type. The
      // cast above holds only from here on.
      if (!Object.hasOwn(SCHEMAS, type)) return notFound;
      return { status: 201, body: add(profile, type, readInput(SCHEMAS[type], request.body)) };
    },
    'PATCH /api/v1/alerts/:type/:id': async (request) => {
      // Searches the caller's own alerts, so another user's ID is simply not found.
      const found = listOf(await requireProfile(request)).find(({ alert }) => alert.id === request.values[1]);
      if (!found) return notFound;
      // Changes the stored alert in place, and fields left out of the request keep their values.
      Object.assign(found.alert, readInput(PatchSchema, request.body));
      // A changed alert starts counting from now.
      Object.assign(found, { last: priceOf(found.alert), from: undefined });
      return { body: found.alert };
    },
    'DELETE /api/v1/alerts/:type/:id': async (request) => {
      const profile = await requireProfile(request);
      const found = listOf(profile).find(({ alert }) => alert.id === request.values[1]);
      // Compares by identity, so nothing is removed when no alert was found.
      watched = watched.filter((one) => one !== found);
      return found ? { status: 204 } : notFound;
    },
    'POST /api/v1/watchlist': async (request) => {
      const profile = await requireProfile(request);
      const { assetIds } = readInput(AssetsSchema, request.body);
      // Splits the assets by whether a price is known now. Those without one are reported back and
      // not watched.
      const [processedAssetIds, unprocessedAssetIds] = [true, false].map((isKnown) =>
        assetIds.filter((asset) => (prices.dollarsOf(asset) !== undefined) === isKnown),
      );
      for (const asset of processedAssetIds ?? []) {
        // An alert looks in one direction, so each asset needs two.
        for (const direction of ['up', 'down'] as const) {
          const alert = add(profile, 'percent', {
            asset,
            threshold: WATCHLIST_PERCENT,
            period: '24h',
            direction,
            recurring: true,
          });
          // This prefix is what keeps the alert out of the user's list and lets the watchlist's
          // own removal find it.
          alert.id = `watchlist-${alert.id}`;
        }
      }
      return { body: { processedAssetIds, unprocessedAssetIds } };
    },
    'DELETE /api/v1/watchlist': async (request) => {
      const profile = await requireProfile(request);
      const { assetIds } = readInput(AssetsSchema, request.body);
      const isGone = (one: Watched) =>
        one.profile === profile && one.alert.id.startsWith('watchlist') && assetIds.includes(one.alert.asset);
      watched = watched.filter((one) => !isGone(one));
      return { body: { processedAssetIds: assetIds, unprocessedAssetIds: [] } };
    },
  });

  // The scenarios change only the answers. The regular look is registered when the backend is
  // created, so alerts keep firing under any of them.
  return {
    scenarios: { normal, empty: () => ({ body: [] }), wrong: () => ({ body: { alerts: 'none' } }) },
    commands: {
      /** Checks all alerts now; it also happens by itself twice a second. */
      look: command({ input: v.object({}), run: look }),
    },
  } satisfies Backend;
}
