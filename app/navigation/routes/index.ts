import { type AllOf, gatherAreas } from '@nembra/primitives';
import type { ValuesOf } from './AreaRoutes';
import { accountsRouteNames } from './accounts';
import { activityRouteNames } from './activity';
import { bridgeRouteNames } from './bridge';
import { browserRouteNames } from './browser';
import { cardRouteNames } from './card';
import { confirmationsRouteNames } from './confirmations';
import { defiRouteNames } from './defi';
import { earnRouteNames } from './earn';
import { exploreRouteNames } from './explore';
import { hardwareRouteNames } from './hardware';
import { moneyRouteNames } from './money';
import { moxelsRouteNames } from './moxels';
import { networksRouteNames } from './networks';
import { nftsRouteNames } from './nfts';
import { notificationsRouteNames } from './notifications';
import { onboardingRouteNames } from './onboarding';
import { perpsRouteNames } from './perps';
import { predictRouteNames } from './predict';
import { rampOrdersRouteNames } from './rampOrders';
import { rampsRouteNames } from './ramps';
import { remoteDappsRouteNames } from './remoteDapps';
import { rewardsRouteNames } from './rewards';
import { sendRouteNames } from './send';
import { settingsRouteNames } from './settings';
import { shellRouteNames } from './shell';
import { socialRouteNames } from './social';
import { tokensRouteNames } from './tokens';
import { vornRouteNames } from './vorn';

export type { ScannedData } from './send';
export type { ContactFormParams } from './settings';

const AREAS = [
  accountsRouteNames,
  activityRouteNames,
  bridgeRouteNames,
  browserRouteNames,
  cardRouteNames,
  confirmationsRouteNames,
  defiRouteNames,
  earnRouteNames,
  exploreRouteNames,
  hardwareRouteNames,
  moneyRouteNames,
  moxelsRouteNames,
  networksRouteNames,
  nftsRouteNames,
  notificationsRouteNames,
  onboardingRouteNames,
  perpsRouteNames,
  predictRouteNames,
  rampOrdersRouteNames,
  rampsRouteNames,
  remoteDappsRouteNames,
  rewardsRouteNames,
  sendRouteNames,
  settingsRouteNames,
  shellRouteNames,
  socialRouteNames,
  tokensRouteNames,
  vornRouteNames,
] as const;

type Area = (typeof AREAS)[number];

/**
 * The names of all screens and stacks. In most groups one entry (ROOT, ID, HOME or DEFAULT) is the group's own stack,
 * and the others are screens inside it, which are opened with a nested target. Every name must be unique, because the
 * current screen is identified by its name.
 */
export const RouteNames = gatherAreas(
  AREAS.map(({ names }) => names),
  { sharesGroups: true },
);

/** Route names without an entry in the table. */
export const LITERAL_ROUTE_NAMES = AREAS.flatMap(({ literals }): readonly LiteralName[] => literals ?? []);

type LiteralName = NonNullable<Area['literals']>[number];

export type RouteName = ValuesOf<Area['names']> | LiteralName;

/** Parameters for a stack's route that open one of its screens. */
export type NestedTarget<Screen extends RouteName = RouteName> = {
  [Name in Screen]: { screen: Name; params?: RouteParams[Name]; initial?: boolean };
}[Screen];

type KnownRouteParams = AllOf<ParamsOf<Area>>;
type ParamsOf<One> = One extends { params?: infer Params } ? (unknown extends Params ? never : Params) : never;

export type RouteParams = {
  [Name in RouteName]: Name extends keyof KnownRouteParams ? KnownRouteParams[Name] : object | undefined;
};
