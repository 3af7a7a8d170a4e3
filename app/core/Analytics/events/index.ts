import { gatherAreas } from '@nembra/primitives';
import type { AnalyticsEventDefinition } from '~/util/analytics/types';
import { accountsEvents } from './accounts';
import { bridgeEvents } from './bridge';
import { browserEvents } from './browser';
import { cardEvents } from './card';
import { confirmationsEvents } from './confirmations';
import { earnEvents } from './earn';
import { exploreEvents } from './explore';
import { hardwareEvents } from './hardware';
import { moneyEvents } from './money';
import { networksEvents } from './networks';
import { notificationsEvents } from './notifications';
import { onboardingEvents } from './onboarding';
import { perpsEvents } from './perps';
import { predictEvents } from './predict';
import { productSafetyEvents } from './productSafety';
import { rampOrdersEvents } from './rampOrders';
import { rampsEvents } from './ramps';
import { remoteDappsEvents } from './remoteDapps';
import { rewardsEvents } from './rewards';
import { sendEvents } from './send';
import { settingsEvents } from './settings';
import { shellEvents } from './shell';
import { socialEvents } from './social';
import { tokensEvents } from './tokens';
import { transactionsEvents } from './transactions';

/**
 * The names under which events are collected, one table entry for each area. Reports are built on them: never change
 * one.
 */
export const EVENT_NAME = gatherAreas([
  accountsEvents,
  bridgeEvents,
  browserEvents,
  cardEvents,
  confirmationsEvents,
  earnEvents,
  exploreEvents,
  hardwareEvents,
  moneyEvents,
  networksEvents,
  notificationsEvents,
  onboardingEvents,
  perpsEvents,
  predictEvents,
  productSafetyEvents,
  rampOrdersEvents,
  rampsEvents,
  remoteDappsEvents,
  rewardsEvents,
  sendEvents,
  settingsEvents,
  shellEvents,
  socialEvents,
  tokensEvents,
  transactionsEvents,
]);

/** The events that screens track, under the same keys as `EVENT_NAME`. */
export const KestlyticsEvents = Object.fromEntries(
  Object.entries(EVENT_NAME).map(([member, category]) => [member, { category }]),
) as { readonly [Member in keyof typeof EVENT_NAME]: AnalyticsEventDefinition };

/** Tracked when a user has seen their variant of a test. */
export const EXPERIMENT_VIEWED: AnalyticsEventDefinition = { category: 'Experiment Viewed' };
