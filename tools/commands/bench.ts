import { measureActivity } from '../bench/activity';
import { measureEngine } from '../bench/engine';
import { measureHome } from '../bench/home';
import { measureKeys } from '../bench/keys';
import type { Measure } from '../bench/measure';
import { measureStartup } from '../bench/startup';
import { stopOnSignals } from '../lib/processes';

/** A measure joins with one line here. Each runs alone, one after the other. */
const MEASURES: Record<string, () => Promise<Measure[]>> = {
  engine: measureEngine,
  startup: measureStartup,
  keys: measureKeys,
  activity: measureActivity,
  home: measureHome,
};

/** Prints how the wallet compares with the bare runtime. With names behind it, only those: npm run bench -- startup */
export async function main(names: string[]): Promise<void> {
  stopOnSignals();
  for (const [name, measure] of Object.entries(MEASURES)) {
    if (names.length > 0 && !names.includes(name)) continue;
    for (const line of await measure()) console.log(format(line));
  }
}

function format({ name, unit, value, bare, aim }: Measure): string {
  const ratio = bare ? `${(value / bare).toFixed(2)} x` : '';
  const against = bare ? `bare ${bare.toFixed(1)} ${unit}` : '';
  const wish = bare && aim ? (value / bare <= aim ? `within ${aim} x` : `MORE than ${aim} x`) : '';
  return [name.padEnd(44), `${value.toFixed(1)} ${unit}`.padEnd(14), against.padEnd(18), ratio.padEnd(8), wish].join(
    ' ',
  );
}
