import { learnTimeFrom } from '@nembra/controller-host';
import { ownBackEnds } from '~/platform/build-settings';
import { steadyClock } from '~/platform/steady-clock';
import type { Engine } from '../Engine';

/**
 * Reads the right time from the back ends, because a phone's clock may be wrong by hours and may be changed at any
 * moment.
 */
export function learnRightTime(engine: Engine): void {
  engine.onDestroy(learnTimeFrom({ backEnds: ownBackEnds, steadyNow: () => steadyClock.now() }));
}
