import { readFileSync } from 'node:fs';
import { expect, inject, it } from 'vitest';
import { OnboardingSelectorIDs } from '~/screens/Onboarding/testIds';
import { readAndroidBundle } from './AndroidBundle';
import { countStart, MOST_WORK, type StartWork } from './countStart';
import { findUnlisted, type Unlisted } from './findUnlisted';
import { SimulatedAndroid } from './SimulatedAndroid';
import { START_POINTS, type StartPoint } from './startPoints';

const bundle = readAndroidBundle(inject('androidFolder'));

const HOW_TO_MEND = `A module runs when one of its names is first read. Go down each chain to the first file that belongs to
the start, and make it read the name later:
- not at the top level (a schema, an ABI table, a record of components or texts), but in the function that needs it;
- not in a constructor, but in the method; not in a component that is always mounted, but in one drawn on first need;
- a screen by getComponent; a library by its named exports, since a default import runs at once.
Only a controller's package, its set-up and a feature's entry in the home's tables belong to the start, never an area's
screens or its library. Add those that belong there, in alphabetical order, to tools/simulated-android/allowed/`;

it.each<StartPoint>(['login', 'onboarding', 'home'])(
  'only listed folders and libraries run until the %s, and do no more than they may',
  async (point) => {
    const { phone, work } = await countStart(bundle, point);
    // Nearly all that runs before the login runs at every start, so it is listed once.
    const unlisted = findUnlisted(phone.modulesRun, [...readList('login'), ...readList(point)]);
    if (unlisted.length > 0) expect.fail([...unlisted.map(describe), `${HOW_TO_MEND}${point}.txt.`].join('\n\n'));
    const excess = Object.entries(work).filter(([name, amount]) => amount > MOST_WORK[point][name as keyof StartWork]);
    expect(excess).toEqual([]);
  },
);

it('a new phone shows its first screen before it builds the Engine', async () => {
  const phone = new SimulatedAndroid(bundle);
  await phone.waitFor(OnboardingSelectorIDs.NEW_WALLET_BUTTON);
  const hasEngine = () => phone.modulesRun.some(({ file }) => file.startsWith('packages/keyring-controller/'));
  expect(hasEngine()).toBe(false);
  await phone.pass(1000);
  expect(hasEngine()).toBe(true);
});

it('a screen that runs too early is found, with who imported it', async () => {
  const phone = await START_POINTS.login(bundle);
  const before = phone.modulesRun.length;
  const { screens } = phone.load<typeof import('~/screens/Onboarding/routes')>(
    'app/screens/Onboarding/routes.ts',
  ).OnboardingNav;
  screens.ChoosePassword?.getComponent();

  expect(findUnlisted(phone.modulesRun.slice(before), readList('login'))).toContainEqual(
    expect.objectContaining({
      name: 'app/screens/Onboarding',
      importers: expect.arrayContaining(['app/screens/Onboarding/routes.ts']),
    }),
  );
});

function readList(point: StartPoint): string[] {
  const lines = readFileSync(new URL(`allowed/${point}.txt`, import.meta.url), 'utf8').split('\n');
  return lines.filter((line) => line && !line.startsWith('#'));
}

function describe({ name, file, modules, importers }: Unlisted): string {
  const chain = importers.map((importer) => `  imported by ${importer}`);
  return [`${name} has run (${modules} of its modules), first ${file}`, ...chain].join('\n');
}
