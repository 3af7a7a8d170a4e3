/*
 * Runs the chosen measures and prints each of their results as one line with columns. A measure is
 * a function that resolves to a list of Measure records, and format alone decides how these look.
 * A measure that throws ends the run, so the ones after it do not start.
 */
import { measureActivity } from '../bench/activity';
import { measureDapps } from '../bench/dapps';
import { measureEngine } from '../bench/engine';
import { measureHome } from '../bench/home';
import { measureKeys } from '../bench/keys';
import type { Measure } from '../bench/measure';
import { measureMoney } from '../bench/money';
import { measureMoxels } from '../bench/moxels';
import { measureNfts } from '../bench/nfts';
import { measureOtherChains } from '../bench/otherChains';
import { measurePerps } from '../bench/perps';
import { measurePredict } from '../bench/predict';
import { measureRewards } from '../bench/rewards';
import { measureSelector } from '../bench/selector';
import { measureSocial } from '../bench/social';
import { measureStartup } from '../bench/startup';
import { measureSync } from '../bench/sync';
import { stopOnSignals } from '../lib/processes';

/** Each measure has an entry here. They run one after the other. */
const MEASURES: Record<string, () => Promise<Measure[]>> = {
  engine: measureEngine,
  startup: measureStartup,
  keys: measureKeys,
  activity: measureActivity,
  nfts: measureNfts,
  home: measureHome,
  otherChains: measureOtherChains,
  sync: measureSync,
  rewards: measureRewards,
  money: measureMoney,
  dapps: measureDapps,
  selector: measureSelector,
  perps: measurePerps,
  predict: measurePredict,
  social: measureSocial,
  moxels: measureMoxels,
};

/**
 * Prints how the wallet compares with a bare app of the same runtime. `npm run bench -- startup` runs only that
 * measure.
 */
export async function main(names: string[]): Promise<void> {
  stopOnSignals();
  // The order is that of MEASURES, whatever the order of the names. Without names everything runs,
  // and a name without an entry selects nothing.
  for (const [name, measure] of Object.entries(MEASURES)) {
    if (names.length > 0 && !names.includes(name)) continue;
    for (const line of await measure()) console.log(format(line));
  }
  // Some measures load the app itself, whose clocks would keep this process alive.
  process.exit();
}

/**
 * Figures without a unit are counts and keep their digits, the others get one decimal. With a
 * value of 150 ms and a bare 100 ms, the line shows 100.0 ms and 1.50 x.
 */
function format({ name, unit, value, bare, aim, baseline, limit }: Measure): string {
  const figure = (amount: number) => `${unit ? amount.toFixed(1) : amount} ${unit}`;
  // A missing or zero figure gives an empty text, which also avoids a division by zero.
  const against = (what: string, other?: number) =>
    other ? `${`${what} ${figure(other)}`.padEnd(19)} ${(value / other).toFixed(2)} x` : '';
  // A missed aim or limit changes these words, not the exit code.
  const verdict = (isMet: boolean, wish: string) => `${isMet ? 'within' : 'MORE than'} ${wish}`;
  return [
    name.padEnd(44),
    figure(value).padEnd(14),
    against('bare', bare).padEnd(28),
    baseline ? against('baseline', baseline).padEnd(28) : '',
    bare && aim ? verdict(value / bare <= aim, `${aim} x`) : '',
    limit ? verdict(value <= limit, String(limit)) : '',
  ]
    .filter(Boolean)
    .join(' ');
}
