import { gatherAreas } from '@nembra/primitives';
import { activityFlagScenarios, activityFlags } from './areas/activity';
import { assetsFlags } from './areas/assets';
import { cardFlags } from './areas/card';
import { deviceFlags } from './areas/device';
import { earnFlagScenarios, earnFlags } from './areas/earn';
import { exploreFlagScenarios } from './areas/explore';
import { hardwareFlags } from './areas/hardware';
import { homeFlagScenarios, homeFlags } from './areas/home';
import { kusdFlags } from './areas/kusd';
import { moneyFlags } from './areas/money';
import { networksFlagScenarios, networksFlags } from './areas/networks';
import { notificationsFlags } from './areas/notifications';
import { payFlagScenarios, payFlags } from './areas/pay';
import { perpsFlags } from './areas/perps';
import { predictFlagScenarios, predictFlags } from './areas/predict';
import { profileFlags } from './areas/profile';
import { rampsFlagScenarios, rampsFlags } from './areas/ramps';
import { relayFlags } from './areas/relay';
import { rewardsFlags } from './areas/rewards';
import { socialFlags } from './areas/social';
import { socialLoginFlagScenarios, socialLoginFlags } from './areas/socialLogin';
import { swapsFlags } from './areas/swaps';
import { transactionsFlags } from './areas/transactions';

/** The feature flags of a local run, by key. Each area keeps its flags in its own file. */
export const remoteFlags = gatherAreas([
  // One entry for each area.
  activityFlags,
  assetsFlags,
  cardFlags,
  deviceFlags,
  earnFlags,
  hardwareFlags,
  kusdFlags,
  homeFlags,
  moneyFlags,
  networksFlags,
  notificationsFlags,
  payFlags,
  perpsFlags,
  predictFlags,
  profileFlags,
  rampsFlags,
  relayFlags,
  rewardsFlags,
  socialFlags,
  socialLoginFlags,
  swapsFlags,
  transactionsFlags,
]);

/** The scenarios of this stand-in. Each lists the flags that it changes. */
export const flagScenarios = gatherAreas([
  // One entry for each area.
  activityFlagScenarios,
  earnFlagScenarios,
  exploreFlagScenarios,
  homeFlagScenarios,
  networksFlagScenarios,
  rampsFlagScenarios,
  payFlagScenarios,
  predictFlagScenarios,
  socialLoginFlagScenarios,
]);
